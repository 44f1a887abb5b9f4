#pragma once

#include <functional>

#include "engine/core/Event.h"
#include "engine/core/Tasks.h"
#include "review/comments/BaseCommentsManager.h"

namespace engine {
class Sprite;
}

namespace brindlow {

class AvatarViewModel;
class CommentAttachment;
class CommentsManager;
class CommentsPanel;
class StickyNoteComment;

// Leads the user through making a comment (start, capture, review, upload) and through viewing one.
// BaseCommentsManager holds the data, CommentsPanel the pages.
class BaseCommentsViewModel : public engine::Component {
  RECORD(BaseCommentsViewModel);

 public:
  enum class CommentingState { None, Recording, Saving, Reviewing };
  using Placed = BaseCommentsManager::Placed;
  using Icon = std::shared_ptr<engine::Sprite>;

  // With the id of each comment that the platform has stored, and with the empty id when one is rejected. A failed
  // upload raises nothing: the user may try again.
  engine::Event<engine::Guid> CommentUploadCompleted;
  engine::Event<> CommentCancelled;  // before there was a capture, or because the recording failed

  // State ---------------------------------------------------------------------------------------------------
  CommentingState CurrentCommentingState() const { return currentCommentingState_; }
  void SetCurrentCommentingState(CommentingState state);  // the presenter can't hand over while a comment is made
  bool IsRecording() const { return currentCommentingState_ == CommentingState::Recording; }
  bool IsUploading() const { return isUploading_; }
  CommentType CurrentCommentType() const { return commentType_; }
  void RecordingStateChanged(bool isRecording);
  void ReviewingStateChanged(bool isReviewing);
  bool IsRecordMode() const { return isRecordMode_; }
  virtual void SetRecordModeState(bool isOn) { isRecordMode_ = isOn; }
  bool IsPlayMode() const { return isPlayMode_; }
  virtual void PlaybackMode(bool isOn);
  void ViewComments(bool isOn);
  bool IsSpectatingComment = false;

  virtual void Enable();  // the panel is shown
  void Disable();
  CommentsPanel* LinkedCommentsPanel() const;
  void SetLinkedPanel(CommentsPanel& panel);
  CommentsManager& Manager() const;

  // Making a comment ----------------------------------------------------------------------------------------
  virtual void PictureComment() { BeginComment(CommentType::Picture); }
  virtual void VideoComment() { BeginComment(CommentType::Video); }
  virtual void AudioComment() { BeginComment(CommentType::Audio); }
  void TextComment();
  virtual void StopRecording();
  void ReviewScreenshot(BaseCommentsManager::Picture image);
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
  virtual void CancelCommentRecording();
  void ClearReviewingCommentData();

  // Viewing and listing -------------------------------------------------------------------------------------
  void AcquireCommentToView(SessionComment comment);
  void StopViewingComment();  // leaves a comment that is being made alone
  void ListComments(const std::string& title, std::vector<SessionComment> comments);
  void RefreshComments();
  void PageBack();
  void SelectComponent(MeshNodeViewModel* node);
  void UpdateCommentDisplayOffset(engine::Guid id, engine::Vec3 offset);
  // Into the label's own media display. `onComplete` runs only on success.
  engine::Routine DownloadCommentWithoutPanel(SessionComment comment, engine::Ref<CommentAttachment> attachment,
                                              std::function<void()> onComplete);

  Icon GetIconForCommentType(CommentType type) const;
  Icon GetIconForCommentType(const SessionComment& comment) const;
  static std::string GetStartRecordingHintText(CommentType type);

 protected:
  virtual void EndCapture() {}  // stops waiting for a trigger press or a recording
  virtual engine::Task<std::string> UploadComment(Placed placed, bool overwrite);

  engine::Ref<CommentsManager> commentsManager_;
  engine::Ref<CommentsPanel> commentsPanel_;
  bool closeAfterUpload_ = false;

 private:
  struct Media {
    BaseCommentsManager::Picture picture;
    BaseCommentsManager::Clip clip;
    std::filesystem::path video;
    std::string error;
  };

  void BeginComment(CommentType type);

  // BaseCommentsViewModelRoutines.cpp
  engine::Routine MonitorUploadComment(Placed placed, bool overwrite);
  void FinishUpload(bool wasEdit);
  engine::Routine MonitorUploadStickyNoteComment(engine::Ref<StickyNoteComment> note);
  engine::Routine MonitorUpdateCommentDisplayOffset(engine::Guid id, engine::Vec3 offset);
  engine::Task<Media> FetchMedia(SessionComment comment);
  engine::Routine DownloadComment(SessionComment comment);
  void StopDownload();
  engine::Routine UpdateComments();

  engine::Ref<AvatarViewModel> avatarVM_;
  Icon screenshotImage_, textImage_, audioImage_, videoImage_, stickyNoteImage_, checklistImage_;

  CommentType commentType_ = CommentType::None;
  CommentingState currentCommentingState_ = CommentingState::None;
  bool isRecordMode_ = false;
  bool isPlayMode_ = false;
  bool isUploading_ = false;
  engine::RoutineHandle download_, refresh_;
  engine::Semaphore mediaFiles_{1};  // the panel and a label use the same file for the same comment
};

}  // namespace brindlow
