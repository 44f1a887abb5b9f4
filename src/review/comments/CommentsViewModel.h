#pragma once

#include "media/capture/ContinuousMediaCaptureManagerBase.h"
#include "review/comments/BaseCommentsViewModel.h"
#include "ui/ToolScope.h"

namespace brindlow {

// The comments view model of the session scene: the pointer's trigger starts a capture, which is watched until it ends.
// Features find it as ApplicationManager::CommentsVM.
class CommentsViewModel : public BaseCommentsViewModel {
  RECORD(CommentsViewModel);

 public:
  void PictureComment() override;
  void VideoComment() override;
  void AudioComment() override;
  void CancelCommentRecording() override;
  void CloseAfterUploadFinished();  // leaves record mode; at once when the upload is over already
  void NotifyCommentUploadCompleted(engine::Guid id) { CommentUploadCompleted(id); }

 protected:
  void OnEnable() override;
  void OnDisable() override { triggerScope_.End(); }
  void OnDestroy() override { SetCurrentCommentingState(CommentingState::None); }
  void EndCapture() override;

 private:
  using Recording = std::shared_ptr<const ContinuousMediaCaptureManagerBase::State>;

  void AwaitTrigger();
  engine::Routine WaitForTriggerPress();
  void TriggerHandler();
  void MonitorRecording();
  engine::Routine MonitorAudioRecording(Recording recording);
  engine::Routine MonitorVideoRecording(Recording recording);
  void FailRecording(const std::string& message);

  ToolScope triggerScope_;
  engine::RoutineHandle capture_;
};

}  // namespace brindlow
