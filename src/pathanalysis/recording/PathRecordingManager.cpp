/*
 * Starts and ends recordings as tracked objects come and go. A component that begins to move gets
 * a tracker, which reports back here, and the reaction mode decides whether it is recorded at once
 * or only listed. A recorder that stops reports back too, and the last one ends the recording.
 * Many of these calls lead back into this class, so loops run over copies of the lists, and guards
 * are set before the calls that could enter again.
 */
#include "pathanalysis/recording/PathRecordingManager.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "pathanalysis/PathAnalysisManager.h"
#include "pathanalysis/recording/PathAnalysisTransformTracker.h"
#include "pathanalysis/recording/PathRecorder.h"
#include "pathanalysis/recording/PathRecorderGroup.h"
#include "shell/DisplayText.h"
#include "shell/TrueOrFalse.h"

namespace brindlow {

using engine::Log;

COMPONENT(PathRecordingManager)

void PathRecordingManager::Initialise(PathAnalysisManager* manager) {
  Instance = this;
  manager_ = manager;
  BaseComponentManager::Instance->ComponentInstanceIsTrackingStateChanged.Add(
      this, &PathRecordingManager::OnComponentInstanceIsTrackingStateChanged);
}

void PathRecordingManager::SetNewTrackerReactionMode(Mode mode) {
  newTrackerReactionMode_ = mode;
  // None also ends a running recording, since removing the trackers stops their recorders.
  if (mode == Mode::None)
    StopMonitoringForComponentMovements();
  else
    StartMonitoringForComponentMovements();
  NewTrackerReactionModeEntered(mode);
}

void PathRecordingManager::NotifyNewTransformTracker(PathAnalysisTransformTracker* tracker) {
  if (std::ranges::count(componentTransformTrackers_, tracker, &engine::Ref<PathAnalysisTransformTracker>::Get)) return;
  componentTransformTrackers_.emplace_back(tracker);
  if (newTrackerReactionMode_ == Mode::RecordAny)
    StartNewRecording(*tracker);
  else if (newTrackerReactionMode_ == Mode::StartOnFirstComponent &&
           tracker->ObjectType() == TrackedObjectType::Component)
    StartOnFirstComponent(tracker);
}

void PathRecordingManager::StartOnFirstComponent(engine::Ref<PathAnalysisTransformTracker> tracker) {
  // Written to the field directly, because the setter would raise its event for this passing
  // state.
  newTrackerReactionMode_ = Mode::StoreInList;  // the animated components add their trackers meanwhile
  manager_->StartAnimations();
  // The animations may have ended the tracker, hence the test. This call makes the group if there
  // is none, and trackers recorded below in the same frame then also begin at time 0.
  if (tracker && !tracker->IsRemoved()) StartNewRecording(*tracker);
  TrackHeldComponents();
  EnsureTransformTrackersHaveRecorders();
  SetNewTrackerReactionMode(Mode::RecordAny);
}

void PathRecordingManager::NotifyTransformTrackerRemoved(PathAnalysisTransformTracker* tracker) {
  // A tracker that is not listed is left alone, its recorder included. For a listed one, the
  // recorder stops while the tracker still exists, so the last pose can be sampled.
  if (std::erase(componentTransformTrackers_, tracker) == 0) return;
  if (const auto recorder = tracker->LinkedRecorder()) recorder->StopRecording();
}

void PathRecordingManager::EnsureTransformTrackersHaveRecorders() {
  for (const auto trackers = componentTransformTrackers_; PathAnalysisTransformTracker * tracker : trackers)
    if (tracker && !tracker->IsRemoved() && !tracker->LinkedRecorder()) StartNewRecording(*tracker);
}

std::string PathRecordingManager::NextRecordingName() const {
  std::vector<std::string> names;
  for (const auto& definition : manager_->GetInstanceDefinitionsToList()) names.push_back(definition->Name);
  return VantorHelpers::GetNextAvailableName(PathAnalysisManager::DEFAULT_PATH_ANALYSIS_NAME, names);
}

std::shared_ptr<PathRecorder> PathRecordingManager::StartNewRecording(PathAnalysisTransformTracker& tracker) {
  // A finished group stays current. Unless ClearCurrentRecorderGroup is called first, a new
  // tracker joins the old group and RecorderGroupStarted is not raised.
  const bool isNewGroup = !currentRecorderGroup_;
  if (isNewGroup) currentRecorderGroup_ = std::make_shared<PathRecorderGroup>(NextRecordingName());
  const Group group = currentRecorderGroup_;
  const auto recorder = std::make_shared<PathRecorder>();
  recorder->StartRecording(*this, *group, tracker, nullptr,
                           std::bind_front(&PathRecordingManager::OnPathRecorderStopped, this));
  StartMonitoringForComponentMovements();
  // Both events come when the recorder is already running and its path has a first node, the
  // group's event before the recorder's.
  if (isNewGroup) RecorderGroupStarted(group);
  NewRecorderStarted(*recorder);
  return recorder;
}

void PathRecordingManager::StopMonitoringForComponentMovements() {
  // Removing the last recorded tracker ends the recording, which calls this again, and the
  // exchange makes that inner call return. If monitoring is off, the listed trackers stay.
  if (!std::exchange(isMonitoring_, false)) return;
  for (const auto trackers = componentTransformTrackers_; PathAnalysisTransformTracker * tracker : trackers)
    if (tracker) tracker->Remove();
  componentTransformTrackers_.clear();
}

void PathRecordingManager::TrackHeldComponents() {
  // A copy, because the handler takes the component out of the list and puts it back.
  for (const auto held = heldComponents_; ComponentInstance * component : held)
    if (component) OnComponentInstanceIsTrackingStateChanged(component, true);
}

void PathRecordingManager::OnComponentInstanceIsTrackingStateChanged(ComponentInstance* component, bool isTracking) {
  // Kept up to date even while monitoring is off, so that TrackHeldComponents can catch up later.
  // Erasing first prevents duplicates and drops destroyed components.
  std::erase_if(heldComponents_, [=](ComponentInstance* held) { return !held || held == component; });
  if (isTracking) heldComponents_.emplace_back(component);
  if (!isMonitoring_) return;
  auto* tracker = component->Owner().Get<PathAnalysisTransformTracker>();
  if (isTracking && !tracker)
    component->Owner().Add<PathAnalysisTransformTracker>()->Initialise(TrackedObjectType::Component);
  else if (!isTracking && tracker && tracker->ShouldRemoveOnComponentTrackingEnd())
    tracker->Remove();
}

void PathRecordingManager::OnPathRecorderStopped(PathRecorder& recorder) {
  const Group group = currentRecorderGroup_;
  if (!group || !group->Contains(recorder))
    return Log::Error("Recorder Stopped that was not in current recorder group, returning");
  // With three recorders, the first two to stop return below and the third ends the recording. The
  // one reporting has already cleared its own flag.
  const bool isRunning = group->HasRecordersInProgress();
  Log::Warning("OnPathRecorderStopped, recorder group hasRecordersInProgress = {}", TrueOrFalse(isRunning));
  if (isRunning) return;
  Log::Warning("No recorders in progress, so stopping entire recorder group");
  StopMonitoringForComponentMovements();
  if (!group->IsStopping()) NotifyRecorderGroupStopped(group, false);  // its recorders have all stopped
}

void PathRecordingManager::StopCurrentRecorderGroup(bool isCancellation) {
  if (currentRecorderGroup_) currentRecorderGroup_->StopGroup(isCancellation);
}

void PathRecordingManager::NotifyRecorderGroupStopped(Group group, bool isCancelled) {
  // Cleared before the event, so handlers of a cancellation find no current group, while those of
  // a completed recording can still read it.
  if (isCancelled) ClearCurrentRecorderGroup();
  RecorderGroupStopped(group, isCancelled);
}

void PathRecordingManager::ClearCurrentRecorderGroup() {
  // Stopped while the group is still current. Otherwise OnPathRecorderStopped would reject the
  // recorders and leave the monitoring on.
  if (const Group group = currentRecorderGroup_) group->StopAllRecorders();
  currentRecorderGroup_.reset();
}

}  // namespace brindlow
