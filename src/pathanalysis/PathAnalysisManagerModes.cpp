// What links recordings to the motion analysis and to the animations.
#include "media/capture/VideoCaptureManager.h"
#include "pathanalysis/analysis/ComponentManipulationAnalysisManager.h"
#include "pathanalysis/animation/OrthogonalAnimationManager.h"
#include "pathanalysis/PathAnalysisManager.h"
#include "pathanalysis/ui/PathAnalysisPanel.h"

namespace brindlow {

// The manager must not be null. Its present mode is applied by a direct call before the events are
// hooked up, so the panel is right even if the mode was entered before the two were linked.
void PathAnalysisManager::SetLinkedCMAManager(ComponentManipulationAnalysisManager* manager) {
  cmaManager_ = manager;
  OnCMAModeStatusChanged(manager->InCMAMode());
  manager->InCMAModeStatusChanged.Add(this, &PathAnalysisManager::OnCMAModeStatusChanged);
  manager->CurrentCMAStateChanged.Add(this, &PathAnalysisManager::OnCurrentCMAStateChanged);
}

bool PathAnalysisManager::CMAModeActive() const {
  return cmaManager_ && cmaManager_->InCMAMode();
}

bool PathAnalysisManager::IsCMAManipulationComplete() const {
  return cmaManager_ && cmaManager_->CurrentCMAState() == CMAState::ManipulationSuccessfullyComplete;
}

// Leaving the mode also gives up the claim on the recording, so a later start or cancel is no
// longer passed on to the CMA manager.
void PathAnalysisManager::OnCMAModeStatusChanged(bool isInMode) {
  if (isInMode) return pathPanel_->EnterCMAOverrideMode();
  currentlyManagingCMARecording_ = false;
  pathPanel_->ExitCMAOverrideMode();
}

// The state passed in is ignored and read back from cmaManager_. The recording ends here only if
// the static setting allows it, the CMA asked for this recording, and the manipulation is
// complete.
void PathAnalysisManager::OnCurrentCMAStateChanged(CMAState) {
  if (!ComponentManipulationAnalysisManager::EndPathAnalysisRecordingOnCMACompletion()) return;
  if (currentlyManagingCMARecording_ && IsCMAManipulationComplete()) EndCMARecording();
}

// The recorders stop at once, but the video is told to stop only after PATH_RECORDING_VIDEO_DELAY,
// so it runs on a little past the last recorded movement. The capture may be destroyed during that
// delay, which is why the Ref is tested again inside the callback.
void PathAnalysisManager::EndCMARecording() {
  StopRecorderGroup(false);
  if (!videos_->CaptureVideoNextRecording()) return;
  CallAfter(PATH_RECORDING_VIDEO_DELAY, [capture = engine::Ref(videos_->CurrentVideoCaptureManager())] {
    if (capture) capture->StopRecordingVideo();
  });
}

void PathAnalysisManager::OnRecorderGroupStopped(Group, bool isCancelled) {
  SetRecordingIsMonitoring(false);
  if (isCancelled) CancelCMAManipulation();
}

// The flag stays set after a cancel, so a further attempt is still reported to the CMA manager.
void PathAnalysisManager::CancelCMAManipulation() {
  if (currentlyManagingCMARecording_ && cmaManager_) cmaManager_->UserCancelledRecording();
}

void PathAnalysisManager::BeginCMAManipulation() {
  if (currentlyManagingCMARecording_ && cmaManager_) cmaManager_->SetCurrentState(CMAState::ManipulatingComponent);
}

// From here until the user backs out or the mode ends, starting, cancelling and completing are
// tied to the CMA manager through this flag.
void PathAnalysisManager::RequestCMAPathAnalysis() {
  pathPanel_->DisplayStartRecordingInterfaceForCMAMode();
  currentlyManagingCMARecording_ = true;
}

void PathAnalysisManager::BackFromCMAStartRecordingRequested() {
  if (cmaManager_) cmaManager_->UserBackedOutOfPathAnalysisStartRecording();
  currentlyManagingCMARecording_ = false;
}

void PathAnalysisManager::BackFromCompletedCMARecording() {
  pathPanel_->DisplayCMAInterface();
  if (cmaManager_) cmaManager_->UserBackedOutFromCompletedCMARecording();
  currentlyManagingCMARecording_ = false;
}

// Same order as in SetLinkedCMAManager: apply the present mode first, then listen for changes.
void PathAnalysisManager::SetLinkedOrthogonalAnimationManager(OrthogonalAnimationManager* manager) {
  orthogAnimManager_ = manager;
  OnOrthogonalAnimationModeStatusChanged(manager->InOrthogonalAnimationMode());
  manager->InOrthogonalAnimateModeStatusChanged.Add(this, &PathAnalysisManager::OnOrthogonalAnimationModeStatusChanged);
}

void PathAnalysisManager::OnOrthogonalAnimationModeStatusChanged(bool isInMode) {
  if (isInMode)
    pathPanel_->EnterOrthogonalAnimationMode();
  else
    pathPanel_->ExitOrthogonalAnimationMode();
}

void PathAnalysisManager::StartAnimations() {
  if (orthogAnimManager_) orthogAnimManager_->StartAnimations();
}

// The modes have been left when the save began, but one may have been entered while it waited for an upload.
void PathAnalysisManager::PutComponentsInPlaces() {
  LeaveModes();
  if (orthogAnimManager_) orthogAnimManager_->StandInPlaces();
}

// Neither mode is checked here, so both Exit methods are called even while their mode is off.
void PathAnalysisManager::LeaveModes() {
  if (cmaManager_) cmaManager_->ExitCMAMode();
  if (orthogAnimManager_) orthogAnimManager_->ExitOrthogonalAnimationMode();
}

void PathAnalysisManager::AllAnimationsToStart() {
  if (orthogAnimManager_) orthogAnimManager_->AllAnimationsToStart();
}

}  // namespace brindlow
