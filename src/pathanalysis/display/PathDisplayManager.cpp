/*
 * Lends displays and markers from pools and shares one time budget per frame among all the
 * building work. DisplayPath takes a display, which joins the active list and is then built step
 * by step from OnLateUpdate. A display that is cleared gives itself and its markers back through
 * the two Return methods. Its markers wait in returnedNodeIndicators_ until they have been
 * switched off, and only then can they be lent again.
 */
#include "pathanalysis/display/PathDisplayManager.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "pathanalysis/display/PathDisplay.h"
#include "pathanalysis/display/PathNodeIndicator.h"

namespace brindlow {

COMPONENT(PathDisplayManager, FIELD(displayTemplate_).Required(), FIELD(markerTemplate_).Required())

namespace {
// One slice of this length covers all displays together, not each of them.
constexpr double kMillisecondsEachFrame = 2;
}

void PathDisplayManager::DisplayMultiplePaths(const std::vector<std::shared_ptr<Path>>& paths,
                                              brindlow::DevicePlatform platform) {
  // Set before any path is shown, because a hand's ghost is made at once from this platform's
  // controller model.
  SetDevicePlatform(platform);
  for (const std::shared_ptr<Path>& path : paths) DisplayPath(path);
}

void PathDisplayManager::DisplayPath(std::shared_ptr<Path> path) {
  GetAvailablePathDisplay()->DisplayPath(std::move(path), this);
}

void PathDisplayManager::SetAllDisplaysProgress(double seconds) {
  for (PathDisplay* display : activePathDisplays_) display->UpdateAvatarPosition(seconds);
}

void PathDisplayManager::SetAllDisplaysVisibility(bool isVisible) {
  for (PathDisplay* display : activePathDisplays_) display->SetVisibility(isVisible);
}

void PathDisplayManager::ClearAllDisplays() {
  // Loops over a copy, because each ClearCurrentPath removes its display from activePathDisplays_.
  for (const auto displays = activePathDisplays_; PathDisplay * display : displays) display->ClearCurrentPath();
}

bool PathDisplayManager::IsBuilding() const {
  const auto isBuilding = [](const PathDisplay* display) { return !display->IsBuilt(); };
  return !returnedNodeIndicators_.empty() || std::ranges::any_of(activePathDisplays_, isBuilding);
}

// In order of importance: hides old markers, then builds ghosts and lines, then markers.
void PathDisplayManager::OnLateUpdate() {
  // Saves the work of a slice in frames where everything is as it should be.
  if (!IsBuilding()) return;
  const engine::TimeSlice slice(kMillisecondsEachFrame);
  PoolReturnedMarkers(slice);
  // The first unfinished display ends the frame's work, so no markers are added until all lines
  // are complete.
  for (PathDisplay* display : activePathDisplays_)
    if (!display->BuildGhostAndLine(slice)) return;
  for (PathDisplay* display : activePathDisplays_) display->UpdateMarkers(slice);
}

// Takes markers from the end of the last list, so when the slice is spent the lists hold exactly
// those still to be hidden.
void PathDisplayManager::PoolReturnedMarkers(const engine::TimeSlice& slice) {
  while (!returnedNodeIndicators_.empty()) {
    for (Markers& markers = returnedNodeIndicators_.back(); !markers.empty(); markers.pop_back()) {
      if (slice.IsSpent()) return;
      markers.back()->Owner().SetActive(false);
      unusedNodeIndicators_.push_back(markers.back());
    }
    returnedNodeIndicators_.pop_back();
  }
}

// Makes a new display only when the pool is empty. Returned displays join at the back and are
// taken from the front.
PathDisplay* PathDisplayManager::GetAvailablePathDisplay() {
  if (unusedPathDisplays_.empty())
    unusedPathDisplays_.emplace_back(displayTemplate_->Make(&Owner())->Get<PathDisplay>());
  activePathDisplays_.push_back(unusedPathDisplays_.front());
  unusedPathDisplays_.pop_front();
  return activePathDisplays_.back();
}

// Markers are children of the manager, not of their display, because switching or moving a display would then update
// thousands of children at once.
PathNodeIndicator* PathDisplayManager::GetAvailablePathNodeIndicator() {
  if (unusedNodeIndicators_.empty()) return markerTemplate_->Make(&Owner())->Get<PathNodeIndicator>();
  PathNodeIndicator* marker = unusedNodeIndicators_.front();
  unusedNodeIndicators_.pop_front();
  return marker;
}

void PathDisplayManager::ReturnPathDisplayToPool(PathDisplay* display) {
  // Only a display that was active goes to the pool, so returning it twice can't lend it to two
  // paths.
  if (std::erase(activePathDisplays_, display) > 0) unusedPathDisplays_.emplace_back(display);
}

void PathDisplayManager::ReturnNodeIndicatorsToPool(Markers markers) {
  if (!markers.empty()) returnedNodeIndicators_.push_back(std::move(markers));
}

}  // namespace brindlow
