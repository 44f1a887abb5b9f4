/*
 * Lets a placed label show its comment's media in place or hand the comment to the main panel. Two
 * flags steer this: displayingCommentMedia_ says whether the media display is open,
 * commentSetUpToView_ whether its content has been fetched. Opening the display without content
 * starts a download, which ends with the display open or, on failure, closed with an error; later
 * openings reuse the content. Overrides that extend a base method call it first, because the
 * delete button and the media type depend on what it sets.
 */
#include "review/comments/placed/CommentAttachment.h"

#include "engine/data/Fields.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "review/comments/CommentsMediaDisplay.h"
#include "review/comments/CommentsViewModel.h"
#include "review/comments/panel/CommentsPanel.h"
#include "review/comments/placed/PlacedCommentReviewButton.h"
#include "ui/messages/MessagePanelViewModel.h"
#include "ui/messages/ProgressPanelViewModel.h"

using namespace engine;

namespace brindlow {

COMPONENT(CommentAttachment, BASE(BasePlacedComment), FIELD(placedCommentReviewButton_).Required(),
          FIELD(messagePanel_).Required(), FIELD(commentsMediaDisplay_).Required(), FIELD(messageDisplay_).Required(),
          FIELD(linkedDisplay_).Required(), FIELD(messageText_).Required(), FIELD(deleteButton_).Required(),
          FIELD(viewCommentButtonIconImage_).Required(), FIELD(viewCommentMaximiseIcon_).Required(),
          FIELD(viewCommentMinimiseIcon_).Required(), METHOD(OnCloseCommentButtonPressed),
          METHOD(OnViewCommentToggleValueChanged), METHOD(OnViewCommentInPanelButtonPressed),
          METHOD(OnAcceptButtonPressed), METHOD(OnRejectButtonPressed))

void CommentAttachment::Initialise() {
  // The base call sets the flag tested here, so the test must come before it. SetLinkedComment
  // calls Initialise again, and without the test that would close an open media display.
  if (HasInitialised()) return;
  BasePlacedComment::Initialise();
  SetCommentsMediaDisplayActive(false);
  deleteButton_->SetActive(MayDelete());
}

void CommentAttachment::OnDestroy() {
  BasePlacedComment::OnDestroy();
  std::error_code ignored;
  // The label removes its video file from disk when it goes. The error code overload reports a
  // file that cannot be removed without throwing.
  if (!videoFilePath_.empty()) std::filesystem::remove(videoFilePath_, ignored);
  if (baseCommentsManager_ && LinkedComment()) baseCommentsManager_->ClearComponentInstanceId(LinkedComment()->Id);
}

bool CommentAttachment::IsKindShown() const {
  return CommentsManager::ShowAttachedCommentsSetting();
}

void CommentAttachment::SetLinkedComment(const SessionComment& comment, const std::string& instanceName) {
  BasePlacedComment::SetLinkedComment(comment, instanceName);
  placedCommentReviewButton_->Show(comment, instanceName);
  linkedDisplay_->SetActive(true);
  SetOverlayMessageDisplayActive(false);
  // Authorship can be checked only once a record is linked; before that MayDelete is true just for
  // the presenter.
  deleteButton_->SetActive(MayDelete());
}

void CommentAttachment::PresenterChanged(bool isNowHost) {
  BasePlacedComment::PresenterChanged(isNowHost);
  deleteButton_->SetActive(MayDelete());
}

void CommentAttachment::UpdateCommentText(const std::string& text) {
  messageText_->SetText(text);
  // The media type comes from the record, so an unlinked label changes only its message text.
  if (const SessionComment* comment = LinkedComment())
    commentsMediaDisplay_->ViewComment(CommentsManager::GetCommentTypeFromText(comment->Type), text, false);
}

void CommentAttachment::UpdateCommentDetails(const SessionComment& comment) {
  BasePlacedComment::UpdateCommentDetails(comment);
  placedCommentReviewButton_->UpdateCommentDetails(comment);
  UpdateCommentText(comment.Text);
  std::error_code ignored;
  // A label without a video, or with its file still on disk, keeps the content it has.
  if (videoFilePath_.empty() || std::filesystem::exists(videoFilePath_, ignored)) return;
  commentSetUpToView_ = false;  // the upload of an edit has deleted the file
  // A closed display waits: the cleared flag makes the next opening download the file.
  if (displayingCommentMedia_) DownloadComment(comment);
}

void CommentAttachment::SetOverlayMessage(const std::string& text) {
  messageText_->SetText(text);
  SetOverlayMessageDisplayActive(true);
  // Skips the check in SetCanvasActive, so the message opens the canvas under VisibleOnHover too.
  DisplayCanvas(true);
}

// The message is all that the label shows before the upload.
void CommentAttachment::OnCloseCommentButtonPressed() {
  SetOverlayMessageDisplayActive(false);
  if (!LinkedComment()) DisplayCanvas(false);
}

// Viewing -------------------------------------------------------------------------------------------------

CommentsMediaDisplay* CommentAttachment::CommentsMediaDisplay() const {
  return commentsMediaDisplay_;
}

// Flag, object and icon must change together, because the view toggle works out its next state
// from the flag.
void CommentAttachment::SetCommentsMediaDisplayActive(bool isActive) {
  displayingCommentMedia_ = isActive;
  commentsMediaDisplay_->Owner().SetActive(isActive);
  viewCommentButtonIconImage_->SetSprite(isActive ? viewCommentMinimiseIcon_ : viewCommentMaximiseIcon_);
}

void CommentAttachment::OnViewCommentToggleValueChanged() {
  if (!LinkedComment()) return;
  // Flips the stored state and does not read the control. The display opens before a first
  // download has delivered its content.
  SetCommentsMediaDisplayActive(!displayingCommentMedia_);
  if (displayingCommentMedia_ && !commentSetUpToView_) DownloadComment(*LinkedComment());
}

void CommentAttachment::DownloadComment(const SessionComment& comment) {
  // Closing and reopening during a download does not start a second one. When it completes, the
  // display is opened even if the user has closed it meanwhile.
  if (download_.IsRunning()) return;
  progressPanel_->ShowProgress("Downloading Comment...", nullptr, true);
  CommentsViewModel& viewModel = *baseCommentsManager_->CommentsViewModel();
  // The view model runs it, because a routine of this label would stop when the label is hidden.
  download_ = viewModel.StartRoutine(
      viewModel.DownloadCommentWithoutPanel(comment, this, [this] { OnDownloadCommentComplete(); }));
}

void CommentAttachment::OnDownloadCommentComplete() {
  progressPanel_->SetProgress(1);
  commentSetUpToView_ = true;
  SetCommentsMediaDisplayActive(true);
}

// Leaves commentSetUpToView_ as it is, so after a failed first download the next opening tries
// again.
void CommentAttachment::OnDownloadCommentFailed(const std::string& error) {
  progressPanel_->SetProgress(1);
  SetCommentsMediaDisplayActive(false);
  ShowError("Comment Download", error);
}

void CommentAttachment::OnViewCommentInPanelButtonPressed() {
  CommentsPanel* panel = CommentsPanel::Instance;
  if (!panel || !LinkedComment()) return;
  if (panel->HasIncompleteComment())
    messagePanel_->ShowMessage("Unable to view Comment",
                               "Can not view Comment in main panel as there is currently a Comment being created.");
  else
    panel->RequestComment(*LinkedComment());
}

void CommentAttachment::OnAcceptButtonPressed() {
  // Must come first, as it copies the live offset into DisplayOffset, which the upload reads.
  // Without a linked comment the second call sends nothing.
  OnAcceptDraggableRepositionButtonPressed();
  UpdateCommentDisplayOffset();
}

}  // namespace brindlow
