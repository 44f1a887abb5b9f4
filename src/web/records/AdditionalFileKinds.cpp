#include "web/records/AdditionalFileKinds.h"

#include "engine/data/Text.h"
#include "web/records/CADFile.h"

namespace brindlow::AdditionalFileKinds {

namespace {

bool IsAnyOf(std::string_view text, std::initializer_list<std::string_view> names) {
  return std::any_of(names.begin(), names.end(), [&](auto name) { return engine::EqualIgnoringCase(text, name); });
}

template <class File>
std::vector<std::shared_ptr<File>> UserSelectable(const std::vector<std::shared_ptr<File>>& all) {
  std::vector<std::shared_ptr<File>> selectable;
  for (const std::shared_ptr<File>& file : all)
    if (file->IsUserSelectable()) selectable.push_back(file);
  return selectable;
}

}  // namespace

bool IsLayoutTypeExperience(std::string_view expName) {
  return IsAnyOf(expName, {ExpNameFactoryLayout, ExpNameDesignReview, ExpNameProductionLayoutLEGACY});
}

bool ExperienceShouldBeShownToUser(std::string_view expName) {
  return IsLayoutTypeExperience(expName) || IsAnyOf(expName, {ExpNameSnapshots, ExpNameSnapshotsLEGACY});
}

bool OutputShouldBeHiddenFromUser(std::string_view outputType) {
  return !IsAnyOf(outputType, {OutputNameAlternateBinary});
}

std::vector<std::shared_ptr<Experience>> GetUserSelectableExperiences(
    const std::vector<std::shared_ptr<Experience>>& allExperiences) {
  return UserSelectable(allExperiences);
}

std::vector<std::shared_ptr<Output>> GetUserSelectableOutputs(const std::vector<std::shared_ptr<Output>>& allOutputs) {
  return UserSelectable(allOutputs);
}

bool IsScan(const CADFile& file) {
  return !file.Experiences.empty() && file.Experiences.front()->Type == ExpNameScanData;
}

namespace {

struct Kind {
  std::string_view name, shown, icon;
};

const Kind& KindOf(const Experience& experience) {
  static constexpr Kind kKinds[] = {
      {ExpNameWaypoints, "Waypoints", "map-marker"},
      {ExpNameAnimation, "Animation", "animation"},
      {ExpNameGuides, "Guide", "book-open"},
      {ExpNamePanoramicImageGroup, "360 Viewer", "panorama"},
      {ExpNameDesignReview, "Design Review", "clipboard-check"},
      {ExpNameSnapshots, "Snapshots", "camera"},
      {ExpNameSnapshotsLEGACY, "Snapshots", "camera"},
      {ExpNameFactoryLayout, "Factory Layout", "factory"},
      {ExpNameProductionLayoutLEGACY, "Production Layout", "factory"},
      {"", "Experience", "file-outline"},
  };
  const std::string& name = experience.Type.empty() ? experience.Name : experience.Type;
  const auto* found = std::ranges::find(kKinds, name, &Kind::name);
  return found == std::end(kKinds) ? std::end(kKinds)[-1] : *found;
}

}  // namespace

std::string_view GetDisplayNameForExperience(const Experience& experience) {
  return KindOf(experience).shown;
}

std::string_view GetIconForExperience(const Experience& experience) {
  return KindOf(experience).icon;
}

}  // namespace brindlow::AdditionalFileKinds
