// BaseCommentsViewModel: the steps that wait for the web platform, with their progress and their errors.

#include "review/comments/BaseCommentsViewModel.h"
#include "review/comments/CommentsManager.h"
#include "review/comments/CommentsMediaDisplay.h"
#include "review/comments/panel/CommentsPanel.h"
#include "review/comments/placed/CommentAttachment.h"
#include "review/comments/placed/StickyNoteComment.h"
#include "shell/RunningSave.h"
#include "ui/messages/ErrorPanelViewModel.h"
#include "ui/messages/KeptListText.h"
#include "ui/messages/ProgressPanelViewModel.h"

using namespace engine;

namespace brindlow {

// Uploads -------------------------------------------------------------------------------------------------

Task<std::string> BaseCommentsViewModel::UploadComment(Placed placed, bool overwrite) {
  // The text is read once, before the upload starts, so typing in the panel during the wait
  // doesn't change what is sent.
  const std::string text = commentsPanel_->CommentInputFieldText();
  switch (commentType_) {
    case CommentType::Picture:
      co_return co_await commentsManager_->AttachScreenshot(text, placed, overwrite);
    case CommentType::Video:
      co_return co_await commentsManager_->AttachVideo(text, placed, overwrite);
    case CommentType::Audio:
      co_return co_await commentsManager_->AttachAudio(text, placed, overwrite);
    case CommentType::Text:
      co_return co_await commentsManager_->AttachText(text, placed, overwrite);
    default:
      co_return "Invalid comment type: " + std::string(EnumText(commentType_));
  }
}

// Adds only the message on the panel to SubmitComment; a caller that reports errors itself awaits
// SubmitComment directly.
Routine BaseCommentsViewModel::MonitorUploadComment(Placed placed, bool overwrite) {
  const std::string error = co_await SubmitComment(placed, overwrite);
  if (!error.empty()) commentsPanel_->ShowError("Upload Comment", error);
}

Task<std::string> BaseCommentsViewModel::SubmitComment(Placed placed, bool overwrite) {
  const RunningSave running;
  commentsPanel_->ProgressPanel()->ShowProgress("Uploading comment...", nullptr, true);
  commentsManager_->IgnoreSelections(true);
  // Stays set over the whole wait, because UpdateComments reads it to keep its own progress off
  // the panel while the upload's is there.
  isUploading_ = true;
  const std::string error = co_await UploadComment(placed, overwrite);
  isUploading_ = false;
  commentsPanel_->ProgressPanel()->SetProgress(1);
  // A new comment that failed goes back to the review page; after a failed edit the panel isn't
  // sent to another page. FinishUpload, which ends the commenting state and lets selections
  // through again, runs on success only.
  if (error.empty())
    FinishUpload(overwrite);
  else if (!overwrite)  // the review page still holds the capture and the text
    commentsPanel_->SetInterfaceState(CommentsPanel::InterfaceState::ReviewBeforeSubmission);
  co_return error;
}

void BaseCommentsViewModel::FinishUpload(bool wasEdit) {
  SetCurrentCommentingState(CommentingState::None);
  commentsManager_->IgnoreSelections(false);
  // The label is given its new id before the data of the reviewed comment is cleared below.
  if (commentsManager_->CurrentCommentAttachment())
    commentsManager_->OnAttachmentCommentUploadComplete(commentsManager_->LatestCommentUploadGuid());
  ClearReviewingCommentData();
  // The request to close is reset as it is read, so it ends record mode after this upload and not
  // after the next one too.
  if (std::exchange(closeAfterUpload_, false)) SetRecordModeState(false);
  commentsPanel_->SetShouldRefreshCommentsListing(true);
  if (wasEdit) commentsPanel_->SetInterfaceState(CommentsPanel::InterfaceState::CommentListing);
}

Routine BaseCommentsViewModel::MonitorUploadStickyNoteComment(Ref<StickyNoteComment> note) {
  const std::string error = co_await SubmitStickyNote(note);
  if (!error.empty() && note) note->ShowError("Upload Comment", error);
}

Task<std::string> BaseCommentsViewModel::SubmitStickyNote(Ref<StickyNoteComment> note) {
  const RunningSave running;
  const std::string error = co_await commentsManager_->AttachText(note->Text(), note.Get(), note->IsUploadedComment());
  if (!error.empty()) {
    if (note) note->ReturnToTyping();
    co_return error;
  }
  // Only a first upload has a new id to link. The uploaded state is set afterwards, since it is
  // what tells a first upload from a later one, and the note is tested again because linking is a
  // wait of its own.
  if (note && !note->IsUploadedComment())
    co_await commentsManager_->LinkPlacedComment(commentsManager_->LatestCommentUploadGuid(), note.Get());
  if (note) note->SetHasBeenUploadedState(true);
  commentsPanel_->RefreshCommentsListing(false);
  co_return "";
}

Routine BaseCommentsViewModel::MonitorUpdateCommentDisplayOffset(Guid id, Vec3 offset) {
  const std::string error = co_await commentsManager_->UpdateCommentDisplayOffset(id, offset);
  // The label is looked up by id after the wait, not held across it. If it has gone meanwhile,
  // there is nothing to move back and no place for the error.
  if (BasePlacedComment* label = commentsManager_->FindPlacedComment(id)) {
    if (error.empty()) {
      label->ConfirmDisplayOffset(offset);
    } else {
      label->RevertDisplayOffset();
      label->ShowError("Move Comment", error);
    }
  }
  commentsPanel_->RefreshCommentsListing(false);
}

// Downloads -----------------------------------------------------------------------------------------------

Task<BaseCommentsViewModel::Media> BaseCommentsViewModel::FetchMedia(SessionComment comment) {
  Media media;
  const CommentType type = BaseCommentsManager::GetCommentTypeFromText(comment.Type);
  if (type == CommentType::Text || type == CommentType::None) co_return media;  // the record has the text
  // Held until this task returns, so that downloading, reading and deleting a picture or audio
  // file are one step: the panel and a label asking for the same comment could otherwise remove
  // the file under each other. Text comments have returned above and don't wait here.
  const auto held = co_await mediaFiles_.Take();
  const bool hasArrived = co_await BaseCommentsManager::Download(comment.Id, comment.Type);
  if (!hasArrived) {
    media.error = "The comment could not be downloaded.";
  } else if (type == CommentType::Picture) {
    media.picture = co_await BaseCommentsManager::DownloadToTexture(comment.Id);
    if (!media.picture) media.error = "The comment's picture could not be read.";
  } else if (type == CommentType::Audio) {
    media.clip = co_await BaseCommentsManager::DownloadToAudio(comment.Id, comment.Type);
  } else {
    media.video = BaseCommentsManager::CommentFile(comment.Id, comment.Type);
  }
  co_return media;
}

Routine BaseCommentsViewModel::DownloadComment(SessionComment comment) {
  commentsPanel_->ProgressPanel()->ShowProgress("Retrieving comment...", nullptr, true);
  const Media media = co_await FetchMedia(comment);
  // Cleared before the result is shown, so that StopDownload has nothing to stop if the calls
  // below lead to it, and UpdateComments sees the progress panel as free.
  download_ = {};
  commentsPanel_->ProgressPanel()->SetProgress(1);
  if (!media.error.empty()) {
    commentsPanel_->ReturnToCommentsListing();
    StopViewingComment();
    co_return commentsPanel_->ShowError("Comment Download", media.error);
  }
  commentType_ = BaseCommentsManager::GetCommentTypeFromText(comment.Type);
  if (commentType_ == CommentType::Picture) commentsPanel_->DisplayPictureComment(comment, media.picture);
  if (commentType_ == CommentType::Video) commentsPanel_->DisplayVideoComment(comment, media.video);
  if (commentType_ == CommentType::Audio) commentsPanel_->DisplayAudioComment(comment, media.clip);
}

void BaseCommentsViewModel::StopDownload() {
  // Without a running download the progress panel is left alone, as it may be showing an upload or
  // a refresh.
  if (!download_.IsRunning()) return;
  download_.Stop();
  // A stopped routine doesn't reach its own SetProgress(1), so the progress is ended for it here.
  commentsPanel_->ProgressPanel()->SetProgress(1);
}

Routine BaseCommentsViewModel::DownloadCommentWithoutPanel(SessionComment comment, Ref<CommentAttachment> attachment,
                                                           std::function<void()> onComplete) {
  const Media media = co_await FetchMedia(comment);
  // The label can be gone after the wait; then neither a failure nor the completion is reported.
  if (!attachment) co_return;
  if (!media.error.empty()) co_return attachment->OnDownloadCommentFailed(media.error);
  CommentsMediaDisplay& display = *attachment->CommentsMediaDisplay();
  display.ViewComment(BaseCommentsManager::GetCommentTypeFromText(comment.Type), comment.Text, false);
  // FetchMedia fills at most one of the three, so at most one of these blocks runs, and none for a
  // text comment.
  if (media.picture) display.ActivateCommentImage(media.picture);
  if (media.clip) display.ShowAudioPlayback(media.clip);
  if (!media.video.empty()) {
    display.ShowVideoPlayback(media.video);
    attachment->SetVideoFilePath(media.video);
  }
  if (onComplete) onComplete();
}

// The listing ---------------------------------------------------------------------------------------------

Routine BaseCommentsViewModel::UpdateComments() {
  // Asked anew before and after the wait, because an upload or a download can start or end in
  // between, and the refresh must not overwrite or end its progress.
  const auto isProgressPanelFree = [this] { return !isUploading_ && !download_.IsRunning(); };
  if (isProgressPanelFree()) commentsPanel_->ProgressPanel()->ShowProgress("Refreshing comments...");
  commentsManager_->RefreshComments();
  while (!commentsManager_->IsPlaybackReady()) co_await NextFrame();
  if (isProgressPanelFree()) commentsPanel_->ProgressPanel()->SetProgress(1);
  // Set directly, not through the virtual SetRecordModeState, so no override of that runs.
  isRecordMode_ = false;
  commentsManager_->ShowAllComments();
  if (const std::string& error = commentsManager_->LastError(); !error.empty())
    commentsPanel_->ErrorPanel()->ShowError(
        "Comments", "The comments could not be refreshed.\n" + error + KeptListText(commentsManager_->ListedAt()));
}

}  // namespace brindlow
