/*
 * Watches a path recording in progress, shows its elapsed time and lets the user complete or
 * cancel it. MonitorRecorderGroup links the recorder group and starts a video capture if one was
 * asked for. OnUpdate then refreshes the time and the complete button, and completes the recording
 * itself when a video reaches its maximum length. Completing and cancelling both stop the group
 * through the manager, with a different argument and a different end for the capture.
 */
#include "pathanalysis/ui/PathAnalysisPageMonitorRecording.h"

#include "engine/data/Fields.h"
#include "engine/ui/UiText.h"
#include "media/capture/VideoCaptureManager.h"
#include "pathanalysis/PathAnalysisManager.h"
#include "pathanalysis/recording/PathRecorderGroup.h"
#include "shell/DisplayText.h"
#include "ui/feedback/ButtonBehaviour.h"

namespace brindlow {

COMPONENT(PathAnalysisPageMonitorRecording, FIELD(elapsedTimeText_).Required(), FIELD(completeButton_).Required(),
          FIELD(maximumTimeText_).Required(), METHOD(OnCompleteRecordingButtonPressed),
          METHOD(OnCancelRecordingButtonPressed))

namespace {
constexpr double kLongestVideo = PathAnalysisManager::MAXIMUM_PATH_VIDEO_RECORDING_TIME;
}

void PathAnalysisPageMonitorRecording::MonitorRecorderGroup(const std::shared_ptr<PathRecorderGroup>& group,
                                                            bool isCMARecording) {
  PathAnalysisManager& manager = *PathAnalysisManager::Instance;
  // Held weakly, as the lock in OnUpdate shows, so this page does not keep a finished group alive.
  linkedRecorderGroup_ = group;
  isCMARecording_ = isCMARecording;
  UpdateCompleteButton();
  maximumTimeText_->Owner().SetActive(manager.Videos().CaptureVideoNextRecording());
  // Without a video there is no maximum to show and no capture to start.
  if (!manager.Videos().CaptureVideoNextRecording()) return;
  maximumTimeText_->SetText("Maximum Time: " + VantorHelpers::GetTimeDisplayString(kLongestVideo));
  manager.Videos().StartRecordingVideoCapture(false);
}

void PathAnalysisPageMonitorRecording::OnUpdate() {
  const bool hasVideo = PathAnalysisManager::Instance->Videos().CaptureVideoNextRecording();
  maximumTimeText_->Owner().SetActive(hasVideo);  // a failed capture ends it
  // The locked pointer keeps the group alive for the rest of this update, even if completing it
  // drops the other references.
  const std::shared_ptr<PathRecorderGroup> group = linkedRecorderGroup_.lock();
  if (!group) return elapsedTimeText_->SetText("No Path Recorders Active");
  const double elapsed = group->GetLatestElapsedTime();
  elapsedTimeText_->SetText(VantorHelpers::GetTimeDisplayString(elapsed));
  UpdateCompleteButton();
  // The limit applies only with a video; a recording of paths alone may run longer. The test for
  // recorders in progress keeps a group that has already stopped from being completed again on
  // later updates.
  if (elapsed >= kLongestVideo && hasVideo && group->HasRecordersInProgress()) OnCompleteRecordingButtonPressed();
}

void PathAnalysisPageMonitorRecording::UpdateCompleteButton() {
  const PathAnalysisManager& manager = *PathAnalysisManager::Instance;
  // An ordinary recording can be completed at any time. A CMA recording has to wait while the
  // manager is still handling one whose manipulation is not complete.
  const bool canComplete =
      !isCMARecording_ || !manager.CurrentlyManagingCMARecording() || manager.IsCMAManipulationComplete();
  // Called on each update with a linked group, so the button is touched only when its state
  // changes.
  if (completeButton_->Interactable() != canComplete) completeButton_->SetInteractable(canComplete);
}

void PathAnalysisPageMonitorRecording::OnCompleteRecordingButtonPressed() {
  PathAnalysisManager& manager = *PathAnalysisManager::Instance;
  // The capture is ended before the recorder group. Without a video there may be no capture
  // manager, and only the paths are stopped.
  if (VideoCaptureManager* capture = manager.Videos().CurrentVideoCaptureManager()) capture->StopRecordingVideo();
  manager.StopRecorderGroup(false);
}

void PathAnalysisPageMonitorRecording::OnCancelRecordingButtonPressed() {
  PathAnalysisManager::Instance->StopRecorderGroup(true);
  // Cancelling discards the capture manager itself, where completing only stops its recording.
  PathAnalysisManager::Instance->Videos().DestroyCurrentVideoCaptureManager();
}

}  // namespace brindlow
