/*
 * Turns a tracker's pose into timed path nodes: one at the start, one for each poll deadline that
 * is met, and one at the stop. Time stamps come from the group, so the paths of one recording
 * share a time axis, while poll deadlines count from this recorder's own start. A stop may come
 * from a caller, the completion check, or the removal or destruction of the tracker; these all
 * pass through StopRecording, which acts once.
 */
#include "pathanalysis/recording/PathRecorder.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "layout/editing/StoredPlaces.h"
#include "pathanalysis/PathAnalysisManager.h"
#include "pathanalysis/recording/PathAnalysisTransformTracker.h"
#include "pathanalysis/recording/PathRecorderGroup.h"
#include "pathanalysis/recording/PathRecordingManager.h"

namespace brindlow {

using engine::Clock;

void PathRecorder::StartRecording(PathRecordingManager& manager, PathRecorderGroup& group,
                                  PathAnalysisTransformTracker& tracker, Callback nodeAdded,
                                  Callback recordingStopped) {
  transformTracker_ = &tracker;
  pollRate_ = PathAnalysisManager::RecorderPollRate();
  linkedGroup_ = &group;
  // Joining comes before the first node, because the first recorder to join sets the group's start
  // time. Those that join in the frame in which the group was made begin at 0.
  const bool joinedOnStartFrame = group.AddRecorderToGroup(shared_from_this());
  nodeAddedCallback_ = std::move(nodeAdded);
  recordingStoppedCallback_ = std::move(recordingStopped);
  tracker.SetLinkedRecorder(shared_from_this());
  // Held weakly, so that the tracker does not keep the recorder alive.
  tracker.SetCompletionCheckPassedCallback([self = weak_from_this()] {
    if (const auto recorder = self.lock()) recorder->StopRecording();
  });

  path_->SetObjectName(tracker.Name());
  path_->SetType(tracker.ObjectType());
  AddNode(joinedOnStartFrame ? 0 : group.NextTimeStamp());
  path_->SetStartNode(path_->Nodes.front());

  recordingInProgress_ = true;
  thisRecorderStartTime_ = Clock::RealNow();
  recordingRoutine_ = manager.StartRoutine(Record());
  // Comes last: a check that holds calls StopRecording, which does nothing until
  // recordingInProgress_ is set.
  tracker.StartCompletionChecking();
}

// Deadlines count from the start, so a late sample shifts no later one. Those that a delay has made overdue are left
// out.
engine::Routine PathRecorder::Record() {
  while (transformTracker_) {
    if (RealTimeSinceRecordingStart() >= static_cast<double>(pollRate_) * (elapsedPollTicks_ + 1)) {
      CaptureSample();
      // With a rate of 0.25, a first late frame at 0.8 takes one sample and sets the count to 3,
      // so the next is due at 1.0.
      elapsedPollTicks_ = std::max(elapsedPollTicks_ + 1,
                                   static_cast<int>(RealTimeSinceRecordingStart() / static_cast<double>(pollRate_)));
    }
    co_await engine::NextFrame();
  }
  // Dropped first, so that StopRecording does not stop the routine it is running in.
  recordingRoutine_ = {};
  StopRecording();  // the object was destroyed: its path ends at the last sample
}

void PathRecorder::StopRecording() {
  if (!recordingInProgress_) return;
  const auto self = shared_from_this();  // the callback may drop the group
  recordingRoutine_.Stop();
  CaptureSample();
  // Cleared after the last sample, which needs it, and before Remove, which leads back here
  // through the manager. The stop callback also checks which recorders are still in progress.
  recordingInProgress_ = false;
  if (transformTracker_) transformTracker_->Remove();
  if (recordingStoppedCallback_) recordingStoppedCallback_(*this);
}

void PathRecorder::CaptureSample() {
  if (!recordingInProgress_) return engine::Log::Error("CaptureSample called, but _recordingInProgress is false");
  if (!transformTracker_) return;
  AddNode(linkedGroup_->NextTimeStamp());
  if (nodeAddedCallback_) nodeAddedCallback_(*this);
}

void PathRecorder::AddNode(double time) {
  auto node = std::make_shared<PathNode>();
  node->Initialise(StoredPlaces::FromWorld(transformTracker_->Position()), transformTracker_->Rotation(), time,
                   path_->LastNode());
  path_->AddPathNode(std::move(node));
}

double PathRecorder::RealTimeSinceRecordingStart() const {
  return Clock::RealNow() - thisRecorderStartTime_;
}

double PathRecorder::ElapsedTimeForThisRecorder() const {
  return recordingInProgress_ ? RealTimeSinceRecordingStart() : path_->EndTime();
}

}  // namespace brindlow
