#pragma once

#include <memory>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/data/Record.h"

namespace brindlow {

class ComponentInstance;
class PathAnalysisManager;
class PathAnalysisTransformTracker;
class PathRecorder;
class PathRecorderGroup;

// How the manager reacts to a new tracker.
enum class NewTrackerReactionMode {
  None,                   // it is listed; components that move get no tracker
  RecordAny,              // it is recorded at once
  StartOnFirstComponent,  // it is listed, and the first component starts the recording of all
  StoreInList,            // it is listed until the recording starts
};

// Lists the trackers, gives one to each component that starts to move, and owns the current recording.
class PathRecordingManager : public engine::Component {
  RECORD(PathRecordingManager);

 public:
  static inline engine::Ref<PathRecordingManager> Instance;
  using Group = std::shared_ptr<PathRecorderGroup>;
  using Mode = brindlow::NewTrackerReactionMode;

  engine::Event<Group> RecorderGroupStarted;
  engine::Event<Group, bool> RecorderGroupStopped;  // and whether it was cancelled
  engine::Event<PathRecorder&> NewRecorderStarted;
  engine::Event<Mode> NewTrackerReactionModeEntered;

  void Initialise(PathAnalysisManager* manager);
  Mode NewTrackerReactionMode() const { return newTrackerReactionMode_; }
  void SetNewTrackerReactionMode(Mode mode);

  void NotifyNewTransformTracker(PathAnalysisTransformTracker* tracker);
  void NotifyTransformTrackerRemoved(PathAnalysisTransformTracker* tracker);
  void EnsureTransformTrackersHaveRecorders();
  std::shared_ptr<PathRecorder> StartNewRecording(PathAnalysisTransformTracker& tracker);  // the first makes the group
  void StartMonitoringForComponentMovements() { isMonitoring_ = true; }
  void StopMonitoringForComponentMovements();  // and removes every tracker
  void TrackHeldComponents();                  // they began to move before the monitoring did

  const Group& CurrentGroup() const { return currentRecorderGroup_; }  // also a finished one, until it is cleared
  void StopCurrentRecorderGroup(bool isCancellation);
  void NotifyRecorderGroupStopped(Group group, bool isCancelled);
  void ClearCurrentRecorderGroup();  // stops its recorders, and raises nothing

 private:
  void StartOnFirstComponent(engine::Ref<PathAnalysisTransformTracker> tracker);
  void OnComponentInstanceIsTrackingStateChanged(ComponentInstance* component, bool isTracking);
  void OnPathRecorderStopped(PathRecorder& recorder);
  std::string NextRecordingName() const;

  engine::Ref<PathAnalysisManager> manager_;
  Group currentRecorderGroup_;
  std::vector<engine::Ref<PathAnalysisTransformTracker>> componentTransformTrackers_;  // head and hands too
  std::vector<engine::Ref<ComponentInstance>> heldComponents_;
  bool isMonitoring_ = false;
  Mode newTrackerReactionMode_ = Mode::None;
};

}  // namespace brindlow
