/*
 * Takes a recording of the user's head, hands and moved components from its start to its end or
 * cancellation. It starts at once, after a countdown, or with the first component that is moved,
 * and the recording manager's reaction mode is switched to match. While a start is awaited or a
 * recording runs, monitoring blocks teleporting, undo and the table-top switch. Initialise must
 * come first, as it finds the video component and connects the managers, the panel and the outside
 * events; Deactivate lifts the blocks again.
 */
#include "pathanalysis/PathAnalysisManager.h"

#include <cmath>

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/data/Preferences.h"
#include "input/gestures/GestureHandler.h"
#include "input/gestures/GestureManager.h"
#include "input/locomotion/NavigationBehaviour.h"
#include "input/player/VQPlayerManager.h"
#include "layout/editing/menu/MenuRowLayoutManage.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/LayoutState.h"
#include "layoutmodel/undo/UndoManager.h"
#include "pathanalysis/display/PathDisplayManager.h"
#include "pathanalysis/recording/PathAnalysisControllerTransformTracker.h"
#include "pathanalysis/recording/PathRecorderGroup.h"
#include "pathanalysis/recording/PathRecordingManager.h"
#include "pathanalysis/ui/PathAnalysisPanel.h"
#include "shell/SessionState.h"
#include "shell/UnsavedWork.h"

namespace brindlow {

using engine::Log;

COMPONENT(PathAnalysisManager, FIELD(pathPanel_).Required(), FIELD(recordingManager_).Required(),
          FIELD(displayManager_).Required(), FIELD(controllerTransformTrackerTemplate_).Required())

void PathAnalysisManager::Initialise() {
  // The flag is set before the work, so a second call, even one made from within this method, ends
  // here.
  if (std::exchange(hasInitialised_, true)) return;
  EnsureInstance();
  SessionState& session = SessionState::Instance();
  isHost_ = !session.IsFollower();
  // The event's argument is ignored; the role is read afresh from the session, in the same way as
  // isHost_ above.
  session.PresenterChanged.Add(this, [this, &session](bool) { OnPresenterStateChanged(!session.IsFollower()); });

  videos_ = Owner().Get<PathAnalysisVideos>();
  videos_->Initialise(*this, *recordingManager_, *displayManager_);
  displayManager_->Initialise();
  recordingManager_->Initialise(this);
  recordingManager_->RecorderGroupStarted.Add(this, &PathAnalysisManager::OnRecorderGroupStarted);
  recordingManager_->RecorderGroupStopped.Add(this, &PathAnalysisManager::OnRecorderGroupStopped);
  pathPanel_->Initialise(this, recordingManager_);
  pathPanel_->SetPanelIsShowing(false);

  InteractionMenuManager& menu = *InteractionMenuManager::Instance;
  menu.MenuModeChanged.Add(this, &PathAnalysisManager::OnMenuModeChanged);
  // The event reports later changes, so the mode that holds now is applied by hand.
  OnMenuModeChanged(menu.InteractionMenuMode());

  BaseComponentManager::Instance->AddContent(this);
  RegisterUnsavedWork();
  UnsavedWork::Instance().Leaving.Add(this, [this] {
    LeaveModes();  // first, or an animation would take a place that its component has only for the set-up as its own
    AllAnimationsToStart();
  });
  LayoutState::Instance().Saved.Add(this, &PathAnalysisManager::NotifyLayoutSaveCompleted);
  LayoutState::Instance().Saving.Add(this, [this] {
    if (videos_->IsRecordingPlayback()) videos_->CancelPostRecordingVideo();  // its playback moves the components
  });
}

// Removes what would otherwise remain after the layout's scene: head tracker, panel, video capture, and the blocks on
// teleporting, undo and the table top.
void PathAnalysisManager::Deactivate() {
  // Without a completed or begun Initialise there is nothing to take back, and videos_ may not be
  // set.
  if (!std::exchange(hasInitialised_, false)) return;
  startRecordingAfterDelayRoutine_.Stop();
  // The flag is cleared directly instead of through CancelRecordAfterDelayCountdown, since
  // monitoring is ended below whatever had started it.
  isCountingDown_ = false;
  // The objects below are tested first, because they may be destroyed before this one when the
  // scene closes.
  if (recordingManager_) {
    recordingManager_->ClearCurrentRecorderGroup();
    recordingManager_->StopMonitoringForComponentMovements();
  }
  if (videos_) {
    if (videos_->IsRecordingPlayback()) videos_->DisablePostRecordingVideoSetup();
    videos_->DestroyCurrentVideoCaptureManager();
  }
  SetRecordingIsMonitoring(false);
  if (InteractionMenuManager::Instance) InteractionMenuManager::Instance->MenuModeChanged.RemoveAll(this);
  if (pathPanel_) pathPanel_->DestroyPanel();
}

void PathAnalysisManager::OnMenuModeChanged(InteractionMenuMode mode) {
  pathPanel_->SetPanelIsAvailable(mode == InteractionMenuMode::SingleUserLayouts ||
                                  mode == InteractionMenuMode::MultiUserHostLayouts ||
                                  mode == InteractionMenuMode::MultiUserClient);
}

void PathAnalysisManager::DisplayPathAnalysisDefinitionOverview(Definition definition, bool postRecordingVideo) {
  pathPanel_->DisplayPathAnalysisOverview(std::move(definition), postRecordingVideo);
}

void PathAnalysisManager::DisplayMultiplePathAnalysisDefinitionsOverview(PathAnalysisDefinitionList definitions) {
  pathPanel_->DisplayMultiplePathAnalysisOverviews(std::move(definitions));
}

// The presenter role --------------------------------------------------------------------------------------

void PathAnalysisManager::OnPresenterStateChanged(bool isHost) {
  // A repeated notice of the same role changes nothing, so it can't discard a recording.
  if (isHost == isHost_) return;
  if (!isHost) {
    AbandonRecording();
    ClearUnsavedRecordings();
  }
  // The role changes after the clean-up, so listeners to HostStatusChanged find the running and
  // unsaved recordings already gone.
  isHost_ = isHost;
  HostStatusChanged(isHost);
}

// Can be called at any stage, as the steps for a countdown, a wait, a running recording and a
// playback first check that theirs is under way. The countdown goes first, or it could still start
// a recording after the rest was cleared.
void PathAnalysisManager::AbandonRecording() {
  CancelRecordAfterDelayCountdown();
  CancelWaitForManipulation();
  if (IsRecordingInProgress()) StopRecorderGroup(true);
  recordingManager_->ClearCurrentRecorderGroup();
  if (videos_->IsRecordingPlayback()) videos_->CancelPostRecordingVideo();
  videos_->DestroyCurrentVideoCaptureManager();
}

// Recording -----------------------------------------------------------------------------------------------

float PathAnalysisManager::RecorderPollRate() {
  constexpr float kDefault = 0.5f;
  const float seconds = engine::Preferences::Instance().GetFloat(PREF_KEY_RECORDER_POLL_RATE, kDefault);
  // The stored preference may hold any number, so the range is checked on reading: 0, -1, NaN and
  // infinity give 0.5, while 0.1 is used as it is.
  return std::isfinite(seconds) && seconds > 0 ? seconds : kDefault;
}

void PathAnalysisManager::SetRecorderPollRate(float seconds) {
  engine::Preferences::Instance().SetFloat(PREF_KEY_RECORDER_POLL_RATE, seconds);
}

// Otherwise new recorders would be added to the finished recording.
void PathAnalysisManager::ForgetFinishedRecording() {
  const Group& group = recordingManager_->CurrentGroup();
  // A group that is still recording is kept.
  if (group && !group->HasRecordersInProgress()) recordingManager_->ClearCurrentRecorderGroup();
}

void PathAnalysisManager::StartNewUserTransformRecording() {
  ForgetFinishedRecording();
  // The mode is set before trackers are made, so that they come into being under this recording's
  // mode and not the last one's. Held components get their trackers before recorders are ensured
  // for the trackers, and the animations start last, when those recorders are in place.
  recordingManager_->SetNewTrackerReactionMode(NewTrackerReactionMode::RecordAny);
  EnsureUserHeadTransformTracker();
  EnsureUserControllerTransformTrackers();
  recordingManager_->TrackHeldComponents();
  recordingManager_->EnsureTransformTrackersHaveRecorders();
  BeginCMAManipulation();
  StartAnimations();
}

void PathAnalysisManager::StartNewRecordingAfterDelay(float delay, std::function<void(float)> onTick,
                                                      std::function<void()> onComplete) {
  // The running countdown goes on with its own callbacks; those of the refused call are dropped.
  if (isCountingDown_) return Log::Error("Already waiting for Recording to Start, returning");
  // Trackers that appear during the countdown meet StoreInList; StartNewUserTransformRecording
  // switches to RecordAny at its end. The blocks apply from now on, not just from the start of the
  // recording.
  recordingManager_->SetNewTrackerReactionMode(NewTrackerReactionMode::StoreInList);
  SetRecordingIsMonitoring(true);
  // Set before the routine is started: with a delay of 0 CountDown has no frame to wait for and
  // clears the flag itself.
  isCountingDown_ = true;
  startRecordingAfterDelayRoutine_ = StartRoutine(CountDown(delay, std::move(onTick), std::move(onComplete)));
}

engine::Routine PathAnalysisManager::CountDown(float delay, std::function<void(float)> onTick,
                                               std::function<void()> onComplete) {
  // The step is taken off before the tick, so the last value can be zero or less: a delay of 1
  // with steps of 0.4 gives 0.6, 0.2 and -0.2. A delay of 0 gives no tick at all.
  for (float remaining = delay; remaining > 0;) {
    remaining -= engine::Clock::Step();
    onTick(remaining);
    co_await engine::NextFrame();
  }
  StartNewUserTransformRecording();
  // Cleared once the recording has been started and before onComplete, which thus finds no
  // countdown reported.
  isCountingDown_ = false;
  onComplete();
}

void PathAnalysisManager::CancelRecordAfterDelayCountdown() {
  // Without a countdown, monitoring may belong to a running recording and must stay on.
  if (!std::exchange(isCountingDown_, false)) return;
  startRecordingAfterDelayRoutine_.Stop();
  SetRecordingIsMonitoring(false);
}

void PathAnalysisManager::StartNewRecordingAfterComponentManipulation() {
  ForgetFinishedRecording();
  // This mode is also what marks the wait, see IsWaitingForManipulationBeforeRecordingStart. Held
  // components are tracked last, because one of them can be the first component that the mode
  // waits for, and the user's trackers and the blocks should be there by then.
  recordingManager_->SetNewTrackerReactionMode(NewTrackerReactionMode::StartOnFirstComponent);
  EnsureUserHeadTransformTracker();
  EnsureUserControllerTransformTrackers();
  SetRecordingIsMonitoring(true);
  BeginCMAManipulation();
  recordingManager_->TrackHeldComponents();  // one that is in a hand is being moved
}

void PathAnalysisManager::CancelWaitForManipulation() {
  // Outside a wait, the mode and the blocks may serve a running recording. Setting the mode to
  // None is what ends the wait, as no separate flag exists.
  if (!IsWaitingForManipulationBeforeRecordingStart()) return;
  recordingManager_->SetNewTrackerReactionMode(NewTrackerReactionMode::None);
  SetRecordingIsMonitoring(false);
  CancelCMAManipulation();
}

void PathAnalysisManager::StopRecorderGroup(bool isCancellation) {
  // The recorders stop before the animated components go back to their start, or that jump would
  // become part of the recorded path.
  recordingManager_->StopCurrentRecorderGroup(isCancellation);
  AllAnimationsToStart();
}

bool PathAnalysisManager::IsWaitingForManipulationBeforeRecordingStart() const {
  return recordingManager_->NewTrackerReactionMode() == NewTrackerReactionMode::StartOnFirstComponent;
}

bool PathAnalysisManager::IsRecordingInProgress() const {
  // Follows the state that the panel shows, not the recorder group, and is false once the panel is
  // gone.
  return pathPanel_ && pathPanel_->CurrentInterfaceState() == InterfaceState::RecordingInProgress;
}

PathAnalysisTransformTracker* PathAnalysisManager::EnsureUserHeadTransformTracker() {
  engine::SceneObject& head = *VQPlayerManager::Instance->HeadTransform();
  // A tracker left from an earlier recording is used again and just initialised anew.
  auto* tracker = head.GetOrAdd<PathAnalysisTransformTracker>();
  tracker->Initialise(TrackedObjectType::User);
  return tracker;
}

std::array<PathAnalysisControllerTransformTracker*, 2> PathAnalysisManager::EnsureUserControllerTransformTrackers() {
  const auto ensure = [this](engine::Ref<PathAnalysisControllerTransformTracker>& tracker, ControllerHandedness hand,
                             const GestureHandler* gestures, TrackedObjectType type) {
    // The parameter refers to the member, so a tracker made here is kept for the next recording.
    // One that is gone or marked as removed is replaced; any other is reused, but gets the hand's
    // present idle location.
    if (!tracker || tracker->IsRemoved())
      tracker = controllerTransformTrackerTemplate_->Make(&Owner())->Get<PathAnalysisControllerTransformTracker>();
    tracker->InitialiseController(hand, gestures->HandIdleTransformLocation(), type);
    return tracker.Get();
  };
  const GestureManager& gestures = *GestureManager::Instance;
  return {ensure(rightHandControllerTransformTracker_, ControllerHandedness::Right,
                 gestures.PrimaryControllerGestureHandler(), TrackedObjectType::RightHand),
          ensure(leftHandControllerTransformTracker_, ControllerHandedness::Left,
                 gestures.SecondaryControllerGestureHandler(), TrackedObjectType::LeftHand)};
}

void PathAnalysisManager::SetRecordingIsMonitoring(bool isMonitoring) {
  // Repeated calls with the same value end here, so the blocks change just when monitoring does.
  if (std::exchange(isMonitoring_, isMonitoring) == isMonitoring) return;
  // In CMA mode undo is left alone, both when the blocks are set and when they are lifted.
  if (!CMAModeActive()) SetUndoManagerAvailable(!isMonitoring);
  if (NavigationBehaviour::Instance) NavigationBehaviour::Instance->SetTeleportIsAllowed(!isMonitoring);
  if (MenuRowLayoutManage::Instance) MenuRowLayoutManage::Instance->SetTabletopViewToggleInteractable(!isMonitoring);
}

void PathAnalysisManager::SetUndoManagerAvailable(bool isAvailable) {
  UndoManager& undo = UndoManager::Instance();
  // The ignoring is lifted before SetState and set again after it, or UndoManager would ignore the
  // very change made here. Available gives SetState(true, false) to a presenter with a loaded
  // layout and (false, true) to anybody else; unavailable gives (false, false) to both.
  if (isAvailable) undo.SetIsIgnoringActiveStateChanges(false);
  const bool mayEdit = LayoutState::Instance().IsLoaded() && !SessionState::Instance().IsFollower();
  undo.SetState(isAvailable && mayEdit, isAvailable && !mayEdit);
  if (!isAvailable) undo.SetIsIgnoringActiveStateChanges(true);
}

}  // namespace brindlow
