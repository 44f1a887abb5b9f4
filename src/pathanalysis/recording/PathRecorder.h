#pragma once

#include <functional>
#include <memory>

#include "engine/core/Ref.h"
#include "engine/core/Routine.h"
#include "layoutmodel/paths/Path.h"

namespace brindlow {

class PathAnalysisTransformTracker;
class PathRecorderGroup;
class PathRecordingManager;

// Samples one tracker's world pose into one path, once. Times are those of engine::Clock::RealNow, which never steps
// back. Made with std::make_shared, and owned by its group.
class PathRecorder : public std::enable_shared_from_this<PathRecorder> {
 public:
  using Callback = std::function<void(PathRecorder&)>;
  ~PathRecorder() { recordingRoutine_.Stop(); }

  void StartRecording(PathRecordingManager& manager, PathRecorderGroup& group, PathAnalysisTransformTracker& tracker,
                      Callback nodeAdded, Callback recordingStopped);
  void StopRecording();  // takes a last sample and removes the tracker
  void CaptureSample();

  bool RecordingInProgress() const { return recordingInProgress_; }
  const std::shared_ptr<brindlow::Path>& Path() const { return path_; }
  PathRecorderGroup* Group() const { return linkedGroup_; }
  double RealTimeSinceRecordingStart() const;
  double ElapsedTimeForThisRecorder() const;

  // No caller yet.
  double RecordingStartTime() const { return thisRecorderStartTime_; }

 private:
  engine::Routine Record();
  void AddNode(double time);

  engine::Ref<PathAnalysisTransformTracker> transformTracker_;
  float pollRate_ = 0;
  int elapsedPollTicks_ = 0;
  std::shared_ptr<brindlow::Path> path_ = std::make_shared<brindlow::Path>();
  PathRecorderGroup* linkedGroup_ = nullptr;
  engine::RoutineHandle recordingRoutine_;
  Callback nodeAddedCallback_, recordingStoppedCallback_;
  double thisRecorderStartTime_ = 0;
  bool recordingInProgress_ = false;
};

}  // namespace brindlow
