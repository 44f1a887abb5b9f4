#include "web/records/AdditionalFileKinds.h"

#include "engine/data/Text.h"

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

std::string_view GetDisplayNameForExperience(const Experience& experience) {
  constexpr std::pair<std::string_view, std::string_view> kNames[] = {
      {ExpNameWaypoints, "Waypoints"},
      {ExpNameAnimation, "Animation"},
      {ExpNameGuides, "Guide"},
      {ExpNamePanoramicImageGroup, "360 Viewer"},
      {ExpNameDesignReview, "Design Review"},
      {ExpNameSnapshots, "Snapshots"},
      {ExpNameSnapshotsLEGACY, "Snapshots"},
      {ExpNameFactoryLayout, "Factory Layout"},
      {ExpNameProductionLayoutLEGACY, "Production Layout"},
  };
  const std::string& kind = experience.Type.empty() ? experience.Name : experience.Type;
  for (const auto& [name, shown] : kNames)
    if (kind == name) return shown;
  return "Experience";
}

}  // namespace brindlow::AdditionalFileKinds
