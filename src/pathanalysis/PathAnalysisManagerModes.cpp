// What links recordings to the motion analysis and to the animations.
#include "media/capture/VideoCaptureManager.h"
#include "pathanalysis/PathAnalysisManager.h"
#include "pathanalysis/ui/PathAnalysisPanel.h"

namespace brindlow {

void PathAnalysisManager::SetLinkedCMAManager(ComponentManipulationAnalysisManager*) {
  // TODO(pathanalysis): keep it, apply its mode, follow InCMAModeStatusChanged and CurrentCMAStateChanged.
}

bool PathAnalysisManager::CMAModeActive() const {
  return false;  // TODO(pathanalysis): the linked manager is in its mode
}

bool PathAnalysisManager::IsCMAManipulationComplete() const {
  return false;  // TODO(pathanalysis): its state is ManipulationSuccessfullyComplete
}

void PathAnalysisManager::OnCMAModeStatusChanged(bool isInMode) {
  if (isInMode) return pathPanel_->EnterCMAOverrideMode();
  currentlyManagingCMARecording_ = false;
  pathPanel_->ExitCMAOverrideMode();
}

void PathAnalysisManager::OnCurrentCMAStateChanged(CMAState) {
  // TODO(pathanalysis): only with EndPathAnalysisRecordingOnCMACompletion.
  if (currentlyManagingCMARecording_ && IsCMAManipulationComplete()) EndCMARecording();
}

void PathAnalysisManager::EndCMARecording() {
  StopRecorderGroup(false);
  if (!CaptureVideoNextRecording()) return;
  CallAfter(PATH_RECORDING_VIDEO_DELAY, [capture = currentVideoCaptureManager_] {
    if (capture) capture->StopRecordingVideo();
  });
}

void PathAnalysisManager::BeginCMAManipulation() {
  // TODO(pathanalysis): with currentlyManagingCMARecording_, the analysis's state becomes ManipulatingComponent.
}

void PathAnalysisManager::RequestCMAPathAnalysis() {
  pathPanel_->DisplayStartRecordingInterfaceForCMAMode();
  currentlyManagingCMARecording_ = true;
}

void PathAnalysisManager::BackFromCMAStartRecordingRequested() {
  // TODO(pathanalysis): UserBackedOutOfPathAnalysisStartRecording.
  currentlyManagingCMARecording_ = false;
}

void PathAnalysisManager::BackFromCompletedCMARecording() {
  pathPanel_->DisplayCMAInterface();
  // TODO(pathanalysis): UserBackedOutFromCompletedCMARecording.
  currentlyManagingCMARecording_ = false;
}

void PathAnalysisManager::SetLinkedOrthogonalAnimationManager(OrthogonalAnimationManager*) {
  // TODO(pathanalysis): keep it, apply its mode, follow InOrthogonalAnimateModeStatusChanged.
}

void PathAnalysisManager::OnOrthogonalAnimationModeStatusChanged(bool isInMode) {
  if (isInMode)
    pathPanel_->EnterOrthogonalAnimationMode();
  else
    pathPanel_->ExitOrthogonalAnimationMode();
}

void PathAnalysisManager::StartAnimations() {
  // TODO(pathanalysis): StartAnimations of the linked manager.
}

void PathAnalysisManager::AllAnimationsToStart() {
  // TODO(pathanalysis): AllAnimationsToStart of the linked manager.
}

}  // namespace brindlow
