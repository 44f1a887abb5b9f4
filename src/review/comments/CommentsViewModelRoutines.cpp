// CommentsViewModel: the steps that wait for the web platform, with their progress and their errors.

#include "review/comments/CommentsManager.h"
#include "review/comments/CommentsMediaDisplay.h"
#include "review/comments/CommentsViewModel.h"
#include "review/comments/panel/CommentsPanel.h"
#include "review/comments/placed/CommentAttachment.h"
#include "review/comments/placed/StickyNoteComment.h"
#include "shell/RunningSave.h"
#include "ui/keyboard/KeyboardViewModel.h"
#include "ui/messages/ErrorPanelViewModel.h"
#include "ui/messages/KeptListText.h"
#include "ui/messages/ProgressPanelViewModel.h"

using namespace engine;

namespace brindlow {

// Uploads -------------------------------------------------------------------------------------------------

Task<std::string> CommentsViewModel::UploadComment(Placed placed, bool overwrite) {
  // Copied, because the draft may change or go while the upload is awaited.
  const std::string text = commentsManager_->Draft()->text;
  switch (CurrentCommentType()) {
    case CommentType::Picture:
      co_return co_await commentsManager_->AttachScreenshot(text, placed, overwrite);
    case CommentType::Video:
      co_return co_await commentsManager_->AttachVideo(text, placed, overwrite);
    case CommentType::Audio:
      co_return co_await commentsManager_->AttachAudio(text, placed, overwrite);
    case CommentType::Text:
      co_return co_await commentsManager_->AttachText(text, placed, overwrite);
    default:
      // Returned as an error text like that of a failed upload, so the callers need no separate
      // case for it.
      co_return "Invalid comment type: " + std::string(EnumText(CurrentCommentType()));
  }
}

Routine CommentsViewModel::MonitorUploadComment(Placed placed, bool overwrite) {
  const std::string error = co_await SubmitComment(placed, overwrite);
  // The failure is shown here only if RunningSave doesn't take it, so that it is not reported in
  // two places.
  if (!error.empty() && !RunningSave::TakeFailure(error)) commentsPanel_->ShowError("Upload Comment", error);
}

// The upload shared by the panel's accept buttons and by SendComment. It returns an empty text on
// success and the error otherwise, and leaves showing the error to its caller.
Task<std::string> CommentsViewModel::SubmitComment(Placed placed, bool overwrite) {
  const RunningSave running("the comment");
  KeyboardViewModel::CloseForCapture();  // it would lie over an error
  commentsPanel_->ProgressPanel()->ShowProgress("Uploading comment...", nullptr, true);
  // HasUnsentComment, SendComment and the refresh of the listing read this flag. It must be
  // cleared on success and failure alike, or SendComment would wait for ever.
  isUploading_ = true;
  const std::string error = co_await UploadComment(placed, overwrite);
  isUploading_ = false;
  commentsPanel_->ProgressPanel()->SetProgress(1);
  // A new comment that failed keeps its data here, so it can be sent again; only a failed edit has
  // the manager's data cleared.
  if (error.empty())
    FinishUpload(overwrite);
  else if (overwrite)
    commentsManager_->ClearData();  // the page still holds the edit
  co_return error;
}

// Closes a successful upload. The new id is read first, since the callback, the manager and the
// later steps follow from it, and the reviewing data are cleared only after both have been told.
void CommentsViewModel::FinishUpload(bool wasEdit) {
  const Guid id = commentsManager_->LatestCommentUploadGuid();
  // The callback is copied out of the draft, so it stays valid even if calling it replaces the
  // draft.
  if (const auto onUploaded = commentsManager_->Draft()->onUploaded) onUploaded(id);
  commentsManager_->OnAttachmentCommentUploadComplete(id);
  ClearReviewingCommentData();
  SetCurrentCommentingState(CommentingState::None);
  using enum CommentsPanel::InterfaceState;
  // An edit began in the listing and returns there; a new comment returns to the choice of kinds,
  // ready for the next.
  commentsPanel_->SetInterfaceState(wasEdit ? CommentListing : SelectRecordType);
  commentsPanel_->RefreshCommentsListing(false);
}

Routine CommentsViewModel::MonitorUploadStickyNoteComment(Ref<StickyNoteComment> note) {
  const std::string error = co_await SubmitStickyNote(note);
  // The note shows its own error, so one that was destroyed during the upload shows none.
  if (!error.empty() && note && !RunningSave::TakeFailure(error)) note->ShowError("Upload Comment", error);
}

// Sends a note's text, as a new comment or over its earlier upload. The note may be destroyed
// during either wait, so it is tested after each of them.
Task<std::string> CommentsViewModel::SubmitStickyNote(Ref<StickyNoteComment> note) {
  const RunningSave running("the sticky note");
  // Place, text and point are copied before the upload, because RestoreNote needs them when the
  // note itself is gone.
  const CommentPlace place = *note;
  const std::string text = note->Text();
  const Vec3 point = note->GetAttachmentPointPosition();
  const std::string error = co_await commentsManager_->AttachText(text, note.Get(), note->IsUploadedComment());
  if (!error.empty()) {
    // After a failure the text is not lost: a note that still exists goes back to typing, and one
    // that is gone is made again from the copies.
    note ? note->ReturnToTyping() : commentsManager_->RestoreNote(place, text, point);
    co_return error;
  }
  // Only a first upload needs linking to its new id. The uploaded state is set afterwards, since
  // setting it earlier would make this test fail.
  if (note && !note->IsUploadedComment())
    co_await commentsManager_->LinkPlacedComment(commentsManager_->LatestCommentUploadGuid(), note.Get());
  if (note) note->SetHasBeenUploadedState(true);
  commentsPanel_->RefreshCommentsListing(false);
  co_return "";
}

Routine CommentsViewModel::MonitorUpdateCommentDisplayOffset(Guid id, Vec3 offset) {
  const std::string error = co_await commentsManager_->UpdateCommentDisplayOffset(id, offset);
  // Looked up by id after the wait, as the label may have been removed or replaced meanwhile.
  // Success confirms the offset, failure takes the label back and shows the error on it.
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

Task<CommentsViewModel::Media> CommentsViewModel::FetchMedia(SessionComment comment) {
  // The result holds an error or the one medium that fits the type. For text and for no type it
  // stays empty, which is not an error.
  Media media;
  const CommentType type = CommentsManager::GetCommentTypeFromText(comment.Type);
  if (type == CommentType::Text || type == CommentType::None) co_return media;  // the record has the text
  // Held until this coroutine ends, so it covers both the download and the reading of the
  // downloaded file.
  const auto held = co_await mediaFiles_.Take();
  const Arrival arrival = co_await CommentsManager::Download(comment.Id, comment.Type);
  if (!arrival) {
    media.error = "The comment could not be downloaded.\n" + arrival.Advice();
  } else if (type == CommentType::Picture) {
    media.picture = co_await CommentsManager::DownloadToTexture(comment.Id);
    if (!media.picture) media.error = "The comment's picture could not be read.";
  } else if (type == CommentType::Audio) {
    media.clip = co_await CommentsManager::DownloadToAudio(comment.Id, comment.Type);
  } else {
    // A video is not loaded here. Only its path is passed on, for the player to open.
    media.video = CommentsManager::CommentFile(comment.Id, comment.Type);
  }
  co_return media;
}

Routine CommentsViewModel::DownloadComment(SessionComment comment) {
  commentsPanel_->ProgressPanel()->ShowProgress("Retrieving comment...", nullptr, true);
  const Media media = co_await FetchMedia(comment);
  // From here on no download counts as running, so a StopDownload reached through the calls below
  // returns at once and doesn't stop this routine in the middle of its work.
  download_ = {};
  commentsPanel_->ProgressPanel()->SetProgress(1);
  if (!media.error.empty()) {
    // The listing is brought back and the viewing ended before the error appears, so the user
    // isn't left on a page without a comment.
    commentsPanel_->ReturnToCommentsListing();
    StopViewingComment();
    co_return commentsPanel_->ShowError("Comment Download", media.error);
  }
  viewedType_ = CommentsManager::GetCommentTypeFromText(comment.Type);
  if (viewedType_ == CommentType::Picture) commentsPanel_->DisplayPictureComment(comment, media.picture);
  if (viewedType_ == CommentType::Video) commentsPanel_->DisplayVideoComment(comment, media.video);
  if (viewedType_ == CommentType::Audio) commentsPanel_->DisplayAudioComment(comment, media.clip);
}

// Ends the progress display on behalf of the stopped routine, which no longer gets there. Without
// a running download it leaves the display alone, since an upload or a refresh may be using it.
void CommentsViewModel::StopDownload() {
  if (!download_.IsRunning()) return;
  download_.Stop();
  commentsPanel_->ProgressPanel()->SetProgress(1);
}

Routine CommentsViewModel::DownloadCommentWithoutPanel(SessionComment comment, Ref<CommentAttachment> attachment,
                                                       std::function<void()> onComplete) {
  const Media media = co_await FetchMedia(comment);
  // The label may be gone after the download. Then nothing is shown and onComplete is not called;
  // a failed download skips onComplete too.
  if (!attachment) co_return;
  if (!media.error.empty()) co_return attachment->OnDownloadCommentFailed(media.error);
  CommentsMediaDisplay& display = *attachment->CommentsMediaDisplay();
  // The comment's text is shown for every type. The tests below then add whichever medium
  // FetchMedia filled in.
  display.ViewComment(CommentsManager::GetCommentTypeFromText(comment.Type), comment.Text, false);
  if (media.picture) display.ActivateCommentImage(media.picture);
  if (media.clip) display.ShowAudioPlayback(media.clip);
  if (!media.video.empty()) {
    display.ShowVideoPlayback(media.video);
    attachment->SetVideoFilePath(media.video);
  }
  if (onComplete) onComplete();
}

// The listing ---------------------------------------------------------------------------------------------

Routine CommentsViewModel::UpdateComments(bool isInBackground) {
  // Repeats until a refresh succeeds or its error has been shown to the user. A failure that
  // nobody would see is retried after this pause.
  constexpr float kSecondsBeforeRetry = 5;
  // Uploads and downloads use the same progress panel. While one of them runs, a refresh neither
  // opens nor closes it.
  const auto isProgressPanelFree = [this] { return !isUploading_ && !download_.IsRunning(); };
  if (!isInBackground && isProgressPanelFree()) commentsPanel_->ProgressPanel()->ShowProgress("Refreshing comments...");
  while (true) {
    commentsManager_->RefreshComments();
    while (!commentsManager_->IsPlaybackReady()) co_await NextFrame();
    if (isProgressPanelFree()) commentsPanel_->ProgressPanel()->SetProgress(1);  // also of a refresh that this replaced
    commentsManager_->ShowCommentsAgain();
    const std::string& error = commentsManager_->LastError();
    if (error.empty()) co_return;
    // A refresh in the background reports its failure only if the listing itself is on show; one
    // the user asked for reports it on any page of a showing panel.
    const bool isSeen = isInBackground ? commentsPanel_->IsListingOnShow() : commentsPanel_->IsShowing();
    if (isSeen)
      co_return commentsPanel_->ErrorPanel()->ShowError(
          "Comments", "The comments could not be refreshed.\n" + error + KeptListText(commentsManager_->ListedAt()));
    // Besides the retry below, this makes the panel refresh as soon as its listing is shown again.
    commentsPanel_->SetShouldRefreshCommentsListing(true);
    co_await Seconds(kSecondsBeforeRetry);
  }
}

}  // namespace brindlow
