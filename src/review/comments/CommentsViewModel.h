#pragma once

#include <functional>

#include "engine/core/Event.h"
#include "engine/core/Tasks.h"
#include "media/capture/ContinuousMediaCaptureManagerBase.h"
#include "review/comments/CommentsManager.h"
#include "shell/UnsavedWork.h"
#include "ui/ToolScope.h"

namespace engine {
class Sprite;
}

namespace brindlow {

class AvatarViewModel;
class CommentAttachment;
class CommentsPanel;
class StickyNoteComment;

// Leads the user through making a comment (start, capture, review, upload) and through viewing one. The pointer's
// trigger starts a capture, which is watched until it ends. CommentsManager holds the data, CommentsPanel the pages.
// Features find it as ApplicationManager::CommentsVM.
class CommentsViewModel : public engine::Component {
  RECORD(CommentsViewModel);

 public:
  enum class CommentingState { None, Recording, Saving, Reviewing };
  using Placed = CommentsManager::Placed;
  using Icon = std::shared_ptr<engine::Sprite>;

  // With the id of each comment that the platform has stored, and with the empty id when one is rejected. A failed
  // upload raises nothing: the user may try again.
  engine::Event<engine::Guid> CommentUploadCompleted;
  void NotifyCommentUploadCompleted(engine::Guid id) { CommentUploadCompleted(id); }

  // State ---------------------------------------------------------------------------------------------------
  bool IsMakingComment() const { return commentsManager_ && commentsManager_->Draft(); }
  bool IsUploading() const { return isUploading_; }
  CommentingState CurrentCommentingState() const { return currentCommentingState_; }
  // Recording and Saving only while a comment is in the making, the others only without. The presenter can't hand over
  // in the meantime.
  void SetCurrentCommentingState(CommentingState state);
  bool IsRecording() const { return currentCommentingState_ == CommentingState::Recording; }
  void ReviewingStateChanged(bool isReviewing);
  CommentType CurrentCommentType() const;  // of the comment in the making, else of the viewed one
  bool IsPlayMode() const { return isPlayMode_; }
  void PlaybackMode(bool isOn);
  void SetRecordModeState(bool isOn) { isRecordMode_ = isOn; }
  void ViewComments(bool isOn);  // and picks the part whose comments are listed

  void Enable();  // the panel is shown
  void Disable();
  CommentsPanel* LinkedCommentsPanel() const;
  void SetLinkedPanel(CommentsPanel& panel);
  CommentsManager& Manager() const;
  void RegisterUnsavedWork();  // before a checklist does, whose steps refer to uploaded comments

  // Making a comment. These four do nothing while one is in the making ------------------------------------------
  void PictureComment() { BeginCapture(CommentType::Picture); }
  void VideoComment() { BeginCapture(CommentType::Video); }
  void AudioComment() { BeginCapture(CommentType::Audio); }
  void TextComment();
  void StopRecording();
  void ReviewScreenshot(CommentsManager::Picture image);
  void ReviewAudioComment();
  void ReviewVideoComment();
  void ReviewTextComment();
  void OnTextCommentDoneButton() { ReviewTextComment(); }
  void AcceptComment(Placed placed, bool overwrite);
  void AcceptStickyNoteComment(StickyNoteComment& note);
  // As the two above, but for the caller to tell of a failure: both give its reason, empty on success. What the user
  // has made stays as it is then.
  engine::Task<std::string> SubmitComment(Placed placed, bool overwrite);
  engine::Task<std::string> SubmitStickyNote(engine::Ref<StickyNoteComment> note);
  void RejectComment();
  void CancelCommentRecording();
  void ClearReviewingCommentData();

  // Viewing and listing -------------------------------------------------------------------------------------
  void AcquireCommentToView(SessionComment comment);
  void StopViewingComment();  // leaves a comment that is being made alone
  void ListComments(const std::string& title, std::vector<SessionComment> comments);
  // The labels follow too. In the background it shows no progress, and a failure only to those who look at the list.
  void RefreshComments(bool isInBackground = false);
  void PageBack();
  void SelectComponent(MeshNodeViewModel* node);
  void UpdateCommentDisplayOffset(engine::Guid id, engine::Vec3 offset);
  // Into the label's own media display. `onComplete` runs only on success.
  engine::Routine DownloadCommentWithoutPanel(SessionComment comment, engine::Ref<CommentAttachment> attachment,
                                              std::function<void()> onComplete);

  Icon GetIconForCommentType(CommentType type) const;
  Icon GetIconForCommentType(const SessionComment& comment) const;
  static std::string GetStartRecordingHintText(CommentType type);

  // No caller yet.
  bool IsSpectatingComment = false;
  void RecordingStateChanged(bool isRecording);
  bool IsRecordMode() const { return isRecordMode_; }
  void CloseAfterUploadFinished();  // leaves record mode with the comment in the making; at once without one

 protected:
  void OnEnable() override;
  void OnDisable() override { triggerScope_.End(); }
  void OnDestroy() override;

 private:
  using Recording = std::shared_ptr<const ContinuousMediaCaptureManagerBase::State>;
  struct Media {
    CommentsManager::Picture picture;
    CommentsManager::Clip clip;
    std::filesystem::path video;
    std::string error;
  };

  bool BeginComment(CommentType type);

  // CommentsViewModelCapture.cpp
  void BeginCapture(CommentType type);
  void EndCapture();  // stops waiting for a trigger press or a recording
  engine::Routine WaitForTriggerPress();
  void TriggerHandler();
  void MonitorRecording();
  engine::Routine MonitorAudioRecording(Recording recording);
  engine::Routine MonitorVideoRecording(Recording recording);
  void FailRecording(const std::string& message);

  // CommentsViewModelRoutines.cpp
  engine::Task<std::string> UploadComment(Placed placed, bool overwrite);
  engine::Routine MonitorUploadComment(Placed placed, bool overwrite);
  void FinishUpload(bool wasEdit);
  engine::Routine MonitorUploadStickyNoteComment(engine::Ref<StickyNoteComment> note);
  engine::Routine MonitorUpdateCommentDisplayOffset(engine::Guid id, engine::Vec3 offset);
  engine::Task<Media> FetchMedia(SessionComment comment);
  engine::Routine DownloadComment(SessionComment comment);
  void StopDownload();
  engine::Routine UpdateComments(bool isInBackground);

  // CommentsViewModelLeaving.cpp
  bool HasUnsentComment() const;
  bool IsCapturing() const;  // sound or video
  std::vector<engine::Ref<StickyNoteComment>> UnsentNotes() const;
  engine::Task<SaveOutcome> SendComment();
  engine::Task<SaveOutcome> SendNotes();

  engine::Ref<CommentsManager> commentsManager_;
  engine::Ref<CommentsPanel> commentsPanel_;
  engine::Ref<AvatarViewModel> avatarVM_;
  Icon screenshotImage_, textImage_, audioImage_, videoImage_, stickyNoteImage_, checklistImage_;

  CommentingState currentCommentingState_ = CommentingState::None;
  CommentType viewedType_ = CommentType::None;
  bool isPlayMode_ = false;
  bool isUploading_ = false;
  bool isRecordMode_ = false;
  ToolScope triggerScope_;
  engine::RoutineHandle capture_, download_, refresh_;
  engine::Semaphore mediaFiles_{1};  // the panel and a label use the same file for the same comment
};

using BaseCommentsViewModel = CommentsViewModel;

}  // namespace brindlow
