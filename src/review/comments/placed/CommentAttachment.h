#pragma once

#include <filesystem>

#include "review/comments/placed/BasePlacedComment.h"

namespace engine {
class Sprite;
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

class CommentsMediaDisplay;
class MessagePanelViewModel;
class PlacedCommentReviewButton;

// The label of a comment that is attached to a part. It opens the comment in place or in the panel.
class CommentAttachment : public BasePlacedComment {
  RECORD(CommentAttachment);

 public:
  void Initialise() override;
  void SetLinkedComment(const SessionComment& comment, const std::string& instanceName) override;
  void PresenterChanged(bool isNowHost) override;
  void UpdateCommentText(const std::string& text) override;
  void UpdateCommentDetails(const SessionComment& comment) override;
  bool IsKindShown() const override;

  // The overlay guides the user until the comment is uploaded.
  void SetOverlayMessage(const std::string& text);
  void SetOverlayMessageDisplayActive(bool isActive) { messageDisplay_->SetActive(isActive); }
  void OnCloseCommentButtonPressed();

  brindlow::CommentsMediaDisplay* CommentsMediaDisplay() const;
  void SetCommentsMediaDisplayActive(bool isActive);
  void SetVideoFilePath(std::filesystem::path file) { videoFilePath_ = std::move(file); }  // deleted with the label
  void DownloadComment(const SessionComment& comment);
  void OnDownloadCommentComplete();
  void OnDownloadCommentFailed(const std::string& error);

  void OnViewCommentToggleValueChanged();
  void OnViewCommentInPanelButtonPressed();
  void OnAcceptButtonPressed();
  void OnRejectButtonPressed() { OnRejectDraggableRepositionButtonPressed(); }

 protected:
  void OnDestroy() override;

 private:
  engine::Ref<PlacedCommentReviewButton> placedCommentReviewButton_;
  engine::Ref<MessagePanelViewModel> messagePanel_;
  engine::Ref<brindlow::CommentsMediaDisplay> commentsMediaDisplay_;
  engine::Ref<engine::SceneObject> messageDisplay_, linkedDisplay_, deleteButton_;
  engine::Ref<engine::UiText> messageText_;
  engine::Ref<engine::UiImage> viewCommentButtonIconImage_;
  std::shared_ptr<engine::Sprite> viewCommentMaximiseIcon_, viewCommentMinimiseIcon_;

  bool displayingCommentMedia_ = false;
  bool commentSetUpToView_ = false;  // its media has been downloaded
  std::filesystem::path videoFilePath_;
  engine::RoutineHandle download_;
};

}  // namespace brindlow
