#pragma once

#include <deque>
#include <memory>
#include <vector>

#include "engine/data/Record.h"
#include "engine/scene/Template.h"
#include "layoutmodel/paths/PathAnalysisDefinition.h"
#include "shell/Property.h"

namespace brindlow {

class PathNodeIndicator;

// Shows recorded paths with pooled displays and markers, and moves all their ghosts on one clock. Lines and markers are
// created, shown and hidden within a time budget for each frame, so a long recording takes several frames.
class PathDisplayManager : public engine::Component {
  RECORD(PathDisplayManager);

 public:
  static inline engine::Ref<PathDisplayManager> Instance;
  using Markers = std::vector<PathNodeIndicator*>;  // they are never destroyed before the manager

  void Initialise() { Instance = this; }
  void DisplayMultiplePaths(const std::vector<std::shared_ptr<Path>>& paths, brindlow::DevicePlatform platform);
  void DisplayPath(std::shared_ptr<Path> path);
  const std::vector<engine::Ref<PathDisplay>>& ActivePathDisplays() const { return activePathDisplays_; }
  void SetAllDisplaysProgress(double seconds);
  void ClearAllDisplays();
  bool IsBuilding() const;  // some lines or markers are not yet as they should be

  PathDisplay* GetAvailablePathDisplay();
  PathNodeIndicator* GetAvailablePathNodeIndicator();  // switched off
  void ReturnPathDisplayToPool(PathDisplay* display);
  void ReturnNodeIndicatorsToPool(Markers markers);

  PROPERTY(brindlow::DevicePlatform, DevicePlatform)  // of the recording: it chooses the hands' controller models

  // No caller yet.
  void SetAllDisplaysVisibility(bool isVisible);

 protected:
  void OnWake() override { Initialise(); }
  void OnLateUpdate() override;

 private:
  void PoolReturnedMarkers(const engine::TimeSlice& slice);

  std::shared_ptr<engine::Template> displayTemplate_, markerTemplate_;
  std::vector<engine::Ref<PathDisplay>> activePathDisplays_;
  std::deque<engine::Ref<PathDisplay>> unusedPathDisplays_;
  std::vector<Markers> returnedNodeIndicators_;  // some are still shown
  std::deque<PathNodeIndicator*> unusedNodeIndicators_;
};

}  // namespace brindlow
