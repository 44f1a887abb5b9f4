#pragma once

#include "protocol/CommentsPermissions.h"
#include "review/comments/CommentsManager.h"

namespace engine {
class Button;
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

class CommentsMediaDisplay;
class CommentsPanel;

// The page that shows one comment: a fresh capture that waits to be accepted ("reviewing"), or a stored comment, whose
// text some may edit.
class CommentsReviewInterface : public engine::Component {
  RECORD(CommentsReviewInterface);

 public:
  enum class TextCommentDisplayMode { CommentCreation, ReviewComment, Off };
  using Picture = CommentsManager::Picture;
  using Clip = CommentsManager::Clip;

  bool EditingExisitingComment = false;  // from the accepted edit until the viewing ends

  void Initialise(CommentsPanel& panel);
  void SetPageActive(bool isActive);  // off ends a viewing, but keeps a capture

  void ReviewPicture(Picture image, bool isReviewing, const std::string& text);
  void ReviewText(const std::string& text, bool isReviewing);
  void ReviewAudio(Clip clip, bool isReviewing, const std::string& text);
  void ReviewVideo(const std::filesystem::path& file, bool isReviewing, const std::string& text);
  void ViewTextComment(const SessionComment& comment);
  void ViewPictureComment(Picture image, const SessionComment& comment);
  void ViewAudioComment(Clip clip, const SessionComment& comment);
  void ViewVideoComment(const std::filesystem::path& file, const SessionComment& comment);

  const SessionComment* CurrentViewingComment() const;
  void BeginTyping();  // at a desk the keys then write; in a headset a click on the field brings the keyboard
  const std::string& CommentInputFieldText() const;
  bool HasChangedText() const;  // of the stored comment that is being edited
  // Shows what another user has made of the viewed comment's text. One that is being edited stays: its upload asks.
  void ShowNewerText();
  const SessionComment* NewerComment() const;  // the viewed one with another text, as last listed; else none
  void OnCommentsPermissionsChanged(CommentsPermissions permissions);
  void LeaveCommentView();
  void ClearCommentPlayback();
  void ClearVideoFile();

  void EditComment();
  void OnAcceptEditButtonPressed();
  void PrepareEdit();  // for its upload
  void OnPageBackButtonPressed();
  void OnRejectButtonPressed();
  void OnAcceptButtonPressed();
  void OnTextInputValueChanged();

 private:
  void BeginDisplay(CommentType type, const std::string& header);
  void PrepareUIForDisplay(bool isReviewing, const std::string& text, bool isMediaValid);
  void GetCommentHeader(const SessionComment& comment);
  void SetTextCommentDisplayMode(TextCommentDisplayMode mode);
  void UpdateAttachButtonInteractableState();
  bool MayEdit() const;

  engine::Ref<engine::SceneObject> backButton_, rejectButton_, editButton_, acceptEditButton_;
  engine::Ref<engine::Button> attachButton_;
  engine::Ref<engine::UiText> headerText_;
  engine::Ref<engine::UiImage> commentTypeIndicatorImage_;
  engine::Ref<CommentsMediaDisplay> commentsMediaDisplay_;

  engine::Ref<CommentsPanel> commentsPanel_;
  std::optional<SessionComment> currentViewingComment_;
  CommentType currentCommentType_ = CommentType::None;
  Picture attachedImage_;
  Clip attachedAudio_;
  std::filesystem::path attachedVideoFileName_;
  TextCommentDisplayMode currentDisplayMode_ = TextCommentDisplayMode::Off;
};

}  // namespace brindlow
