/*
 * Decides which view opens for a model and which experience goes with it. A chosen experience is
 * first checked for being a guide and then matched to a view; without one, the file's list is
 * searched for those that open unasked. The experience handed out is a copy, so changing it leaves
 * the file's records alone.
 */
#include "viewer/ExperienceChoice.h"

#include "engine/core/Log.h"
#include "web/records/CADFile.h"

namespace brindlow {
namespace {

using ViewType = VRStart::ViewType;

ViewType ViewOf(const Experience& experience) {
  // The type decides, and the name stands in only when the type is empty.
  const std::string& key = experience.Type.empty() ? experience.Name : experience.Type;
  if (key == "Snapshot" || key == "Snapshots") return ViewType::Snapshots;
  if (key == "ProductionLayout" || key == "FactoryLayout") return ViewType::FactoryLayout;
  if (key == "PanoramicImages") return ViewType::PanoramicImages;
  if (key == "DesignReview") return ViewType::DesignReview;
  engine::Log::Warning("Unrecognised experience: {}", key);
  return ViewType::Visualization;
}

// Shrinkwraps and panoramas open with their model without being chosen.
ExperienceChoice Unchosen(const CADFile& file) {
  ExperienceChoice choice;
  for (const auto& experience : file.Experiences) {
    const bool isPanorama = experience->Type == "PanoramicImages";
    if (isPanorama) choice.view = ViewType::PanoramicImages;
    if (isPanorama || ExperienceChoice::IsShrinkwrap(*experience))
      choice.experience = std::make_shared<Experience>(*experience);
  }
  return choice;
}

std::shared_ptr<Experience> LayoutForGuide(const CADFile& file) {
  for (const auto& experience : file.Experiences) {
    if (experience->Type != "ProductionLayout") continue;
    auto layout = std::make_shared<Experience>(*experience);
    // Changes only the copy; the layout in the file's list keeps its own value.
    layout->File = layout->Name;
    return layout;
  }
  return nullptr;
}

}  // namespace

ExperienceChoice ExperienceChoice::For(const CADFile& file, const Experience* chosen) {
  if (!chosen) return Unchosen(file);
  ExperienceChoice choice;
  if (chosen->Type == "Guide") choice.experience = LayoutForGuide(file);
  choice.isGuide = choice.experience != nullptr;  // a guide without a layout opens as a plain model
  if (!choice.experience) choice.experience = std::make_shared<Experience>(*chosen);
  // A guide with a layout is judged by that layout and gives FactoryLayout. Without one the type
  // is still "Guide", which ViewOf doesn't know, so it gives Visualization.
  choice.view = ViewOf(*choice.experience);
  return choice;
}

bool ExperienceChoice::IsShrinkwrap(const Experience& experience) {
  return experience.Name == "Shrinkwrap" || experience.Name == "ShrinkWrap";
}

}  // namespace brindlow
