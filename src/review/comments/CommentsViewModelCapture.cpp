// CommentsViewModel: the trigger press that takes a picture or begins a recording, and the recording's end.

#include "engine/render/Camera.h"
#include "input/gestures/GestureManager.h"
#include "input/pointer/GazeManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "media/capture/MediaCaptureManager.h"
#include "review/comments/CommentsManager.h"
#include "review/comments/CommentsViewModel.h"
#include "review/comments/panel/CommentsPanel.h"
#include "ui/feedback/AudioFeedbackManager.h"
#include "ui/keyboard/KeyboardViewModel.h"
#include "ui/messages/ErrorPanelViewModel.h"
#include "ui/messages/ProgressPanelViewModel.h"

using namespace engine;

namespace brindlow {

// The trigger ---------------------------------------------------------------------------------------------

void CommentsViewModel::BeginCapture(CommentType type) {
  // A refused comment returns before anything is stopped, so a capture that is already waiting or
  // running goes on undisturbed.
  if (!BeginComment(type)) return;
  // The previous wait, trigger subscription and pending screenshot go first. Otherwise two waits
  // could run at once and one press would serve the older choice.
  EndCapture();
  KeyboardViewModel::CloseForCapture();
  capture_ = StartRoutine(WaitForTriggerPress());
}

// Undoes every stage a capture can be in: the routine that waits or monitors, the trigger
// subscription, and a screenshot still pending. Stages that were not reached are simply ended
// again, and without a manager there is no screenshot to cancel.
void CommentsViewModel::EndCapture() {
  capture_.Stop();
  triggerScope_.End();
  if (commentsManager_) commentsManager_->CancelScreenshot();
}

Routine CommentsViewModel::WaitForTriggerPress() {
  constexpr double kSecondsAfterChoice = 0.3;  // the press that chose the kind must not capture
  co_await RealSeconds(kSecondsAfterChoice);
  // The subscription outlives this routine, which ends here. It lasts until TriggerHandler has
  // accepted a press or EndCapture gives it up.
  triggerScope_.TakeOver(*GestureManager::Instance->PrimaryControllerGestureHandler(), &GestureHandler::TriggerPressed,
                         [this] { TriggerHandler(); });
}

// Runs on each trigger press while the subscription lasts. A press on the UI returns before the
// subscription ends, so the user can work the panel and still capture with the next press
// elsewhere.
void CommentsViewModel::TriggerHandler() {
  if (GazeManager::Instance->PointerRay()->IsOnUI()) return;
  if (AudioFeedbackManager* sounds = AudioFeedbackManager::Instance()) sounds->Tap(Camera::Main()->Owner().Position());
  // Ended before the capture starts, so a second press can't begin another one.
  triggerScope_.End();
  commentsManager_->CaptureUserAndPointer();
  // A picture has no recording to follow, so it returns before MonitorRecording.
  if (CurrentCommentType() == CommentType::Picture) return commentsManager_->TakeScreenshot();
  if (CurrentCommentType() == CommentType::Video) commentsManager_->StartVideoRecording();
  if (CurrentCommentType() == CommentType::Audio) commentsManager_->StartAudioRecording();
  MonitorRecording();
}

// Recordings ----------------------------------------------------------------------------------------------

void CommentsViewModel::OnEnable() {
  // A recording can still be running when the view model is enabled again, and it then needs a new
  // monitor to show its progress and receive its end.
  if (IsRecording()) MonitorRecording();
}

// Replaces whatever routine capture_ holds, so one monitor at most follows a recording. The kind
// of comment has to match the manager found; if neither pair matches, the old routine is stopped
// and none takes its place.
void CommentsViewModel::MonitorRecording() {
  const AudioCaptureManager* audio = commentsManager_->CurrentAudioCaptureManager();
  const VideoCaptureManager* video = commentsManager_->CurrentVideoCaptureManager();
  capture_.Stop();
  if (audio && CurrentCommentType() == CommentType::Audio)
    capture_ = StartRoutine(MonitorAudioRecording(audio->SharedState()));
  else if (video && CurrentCommentType() == CommentType::Video)
    capture_ = StartRoutine(MonitorVideoRecording(video->SharedState()));
}

Routine CommentsViewModel::MonitorAudioRecording(Recording recording) {
  commentsPanel_->DisplayRecordingInProgressInterface();
  // Looks at the shared state once a frame. If the recording has ended before the monitor starts,
  // the loop is skipped and the result is handled at once.
  while (recording->isRecording) {
    commentsPanel_->SetRecordingProgress(static_cast<float>(recording->progress));
    co_await NextFrame();
  }
  recording->errorMessage.empty() ? ReviewAudioComment() : FailRecording(recording->errorMessage);
}

Routine CommentsViewModel::MonitorVideoRecording(Recording recording) {
  commentsPanel_->DisplayRecordingInProgressInterface();
  if (recording->isRecording) {
    // Progress can reach 1 while isRecording is still true: the loop then ends and the processing
    // message stays up until isRecording turns false. A recording stopped at 0.4 leaves this loop
    // through isRecording instead.
    while (recording->isRecording && recording->progress < 1) {
      commentsPanel_->SetRecordingProgress(static_cast<float>(recording->progress));
      co_await NextFrame();
    }
    commentsPanel_->ProgressPanel()->ShowProgress("Processing video...", nullptr, true);
    while (recording->isRecording) co_await NextFrame();
    commentsPanel_->ProgressPanel()->SetProgress(1);
  }
  recording->errorMessage.empty() ? ReviewVideoComment() : FailRecording(recording->errorMessage);
}

void CommentsViewModel::FailRecording(const std::string& message) {
  capture_ = {};  // the monitor that calls this ends by itself
  CancelCommentRecording();
  commentsPanel_->ShowError("Recording Error", message);
}

}  // namespace brindlow
