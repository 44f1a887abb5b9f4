// Which experiences and outputs a user may pick, and what they are called.
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "web/records/ModelAdditionalFile.h"

namespace brindlow::AdditionalFileKinds {

// These texts are compared with two different members of an experience: CADFile and Experience
// look for ungroup, Waypoints and Manikin in Name, but for ProductionLayout in Type.
inline constexpr std::string_view ExpNameFactoryLayout = "FactoryLayout";
inline constexpr std::string_view ExpNameDesignReview = "DesignReview";
// The text is shorter than the constant's name suggests. CADFile::GetFirstLayout compares it with
// Type exactly, letter case included.
inline constexpr std::string_view ExpNameProductionLayoutLEGACY = "ProductionLayout";
inline constexpr std::string_view ExpNameAnimation = "Animation";
inline constexpr std::string_view ExpNameMaterialConfig = "MaterialConfiguration";
inline constexpr std::string_view ExpNameSnapshots = "Snapshots";
// Differs from the text above by the final "s" alone, so a test for one doesn't match the other.
inline constexpr std::string_view ExpNameSnapshotsLEGACY = "Snapshot";
inline constexpr std::string_view ExpNameScanData = "ScanData";
inline constexpr std::string_view ExpNameWaypoints = "Waypoints";
inline constexpr std::string_view ExpNamePanoramicImageGroup = "PanoramicImages";
inline constexpr std::string_view ExpNameGuides = "Guide";
// Matched without regard to letter case by CADFile::GetUngroupIndexForCADFile, so an experience
// named "Ungroup" is found too.
inline constexpr std::string_view ExpNameUngroup = "ungroup";
inline constexpr std::string_view ExpNameSwapConfiguration = "SwapConfiguration";
inline constexpr std::string_view ExpNamePMI = "PMI";
inline constexpr std::string_view ExpNameManikin = "Manikin";
inline constexpr std::string_view OutputNameAlternateBinary = "Alt_Bin";

// These four ignore letter case.
bool IsLayoutTypeExperience(std::string_view expName);
// Experience::IsUserSelectable passes Type here and then rules out some experiences by Name, so
// true isn't yet the final answer there.
bool ExperienceShouldBeShownToUser(std::string_view expName);
inline bool ExperienceShouldBeHiddenFromUser(std::string_view expName) {
  return !ExperienceShouldBeShownToUser(expName);
}
// Output::IsUserSelectable is the negation of this, with the output's Type.
bool OutputShouldBeHiddenFromUser(std::string_view outputType);

// In the order given.
std::vector<std::shared_ptr<Experience>> GetUserSelectableExperiences(
    const std::vector<std::shared_ptr<Experience>>& allExperiences);
std::vector<std::shared_ptr<Output>> GetUserSelectableOutputs(const std::vector<std::shared_ptr<Output>>& allOutputs);

bool IsScan(const CADFile& file);  // the record of a point cloud

std::string_view GetDisplayNameForExperience(const Experience& experience);  // "Design Review"
std::string_view GetIconForExperience(const Experience& experience);         // a name for engine::Sprite::Icon

}  // namespace brindlow::AdditionalFileKinds
