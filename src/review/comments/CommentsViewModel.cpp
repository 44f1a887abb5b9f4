/*
 * Leads the making of a comment up to its upload or rejection, and the viewing of stored ones.
 * BeginComment opens a draft in CommentsManager, the Review methods pass the result to the panel,
 * and AcceptComment starts the upload while RejectComment and CancelCommentRecording discard it.
 * AcquireCommentToView shows text at once and downloads other media in a routine. Whether a draft
 * exists decides which states are accepted, so a draft must be opened before Recording is set and
 * be gone before None is.
 */
#include "review/comments/CommentsViewModel.h"

#include "engine/data/Fields.h"
#include "engine/ui/Sprite.h"
#include "media/capture/MediaCaptureManager.h"
#include "review/comments/AvatarViewModel.h"
#include "review/comments/CommentsManager.h"
#include "review/comments/panel/CommentsPanel.h"
#include "review/comments/placed/StickyNoteComment.h"
#include "shell/ApplicationManager.h"
#include "ui/menu/IMiscellaneousRow.h"

using namespace engine;

namespace brindlow {

COMPONENT(CommentsViewModel, FIELD(commentsManager_).Required(), FIELD(avatarVM_).Required(),
          FIELD(screenshotImage_).Required(), FIELD(textImage_).Required(), FIELD(audioImage_).Required(),
          FIELD(videoImage_).Required(), FIELD(stickyNoteImage_).Required(), FIELD(checklistImage_).Required(),
          METHOD(OnTextCommentDoneButton), METHOD(PageBack))

namespace {

void ResetMicState() {
  if (IMiscellaneousRow::Instance) IMiscellaneousRow::Instance->ResetMicState();
}

}  // namespace

// State ---------------------------------------------------------------------------------------------------

void CommentsViewModel::SetCurrentCommentingState(CommentingState state) {
  const bool isMaking = state == CommentingState::Recording || state == CommentingState::Saving;
  // A state that doesn't fit the draft is dropped without notice. Recording without a draft is
  // ignored, and so are None and Reviewing while there is one.
  if (isMaking != IsMakingComment()) return;
  currentCommentingState_ = state;
  ApplicationManager::Instance().SetCanChangeHost(!isMaking);
}

// Gives the host change free again, in case this object goes while a comment is in the making.
void CommentsViewModel::OnDestroy() {
  ApplicationManager::Instance().SetCanChangeHost(true);
}

CommentType CommentsViewModel::CurrentCommentType() const {
  // The draft goes first: viewedType_ describes a stored comment and counts only without one.
  const CommentDraft* draft = commentsManager_->Draft();
  return draft ? draft->kind : viewedType_;
}

void CommentsViewModel::RecordingStateChanged(bool isRecording) {
  SetCurrentCommentingState(isRecording ? CommentingState::Recording : CommentingState::None);
}

void CommentsViewModel::ReviewingStateChanged(bool isReviewing) {
  // Passes through the same check as every state, so neither value has an effect while a comment
  // is in the making.
  SetCurrentCommentingState(isReviewing ? CommentingState::Reviewing : CommentingState::None);
}

void CommentsViewModel::PlaybackMode(bool isOn) {
  // The exchange returns the former mode, so repeating the current one neither refreshes the list
  // nor stops the viewing.
  if (std::exchange(isPlayMode_, isOn) == isOn) return;
  // isPlayMode_ already has its new value here. StopViewingComment reads it to decide whether the
  // state goes back to None.
  isOn ? RefreshComments() : StopViewingComment();
  ReviewingStateChanged(isOn);
}

void CommentsViewModel::ViewComments(bool isOn) {
  ApplicationManager::Instance().SetCommentsPartSelectMode(isOn);
  PlaybackMode(isOn);
}

void CommentsViewModel::Enable() {
  if (avatarVM_) avatarVM_->SetVisualsEnabledState(true);
}

void CommentsViewModel::Disable() {
  if (avatarVM_) avatarVM_->SetVisualsEnabledState(false);
}

CommentsPanel* CommentsViewModel::LinkedCommentsPanel() const {
  return commentsPanel_;
}

void CommentsViewModel::SetLinkedPanel(CommentsPanel& panel) {
  commentsPanel_ = &panel;
  panel.SetAudioCommentAvailable(true);
}

CommentsManager& CommentsViewModel::Manager() const {
  return *commentsManager_;
}

// Making a comment ----------------------------------------------------------------------------------------

bool CommentsViewModel::BeginComment(CommentType type) {
  // Nothing has been changed at this point, so a refused start leaves the comment in the making as
  // it was.
  if (IsMakingComment()) return false;
  if (commentsPanel_->CurrentViewingComment()) commentsPanel_->ReturnToSelectRecordType();
  if (download_.IsRunning()) {
    StopViewingComment();
    commentsManager_->SetCurrentCommentInReview(Guid());  // or the new comment would take over its label
  }
  // The draft has to come before the state, since Recording is refused without one.
  commentsManager_->BeginDraft(type);
  SetCurrentCommentingState(CommentingState::Recording);
  commentsPanel_->SetInterfaceStateForCommentCreation(type);
  return true;
}

void CommentsViewModel::TextComment() {
  // Text needs no capture, so its page opens at once. The state stays Recording until
  // ReviewTextComment sets Saving.
  if (BeginComment(CommentType::Text)) commentsPanel_->ReviewTextCommentSubmission();
}

void CommentsViewModel::StopRecording() {
  if (!commentsManager_) return;
  VideoCaptureManager* video = commentsManager_->CurrentVideoCaptureManager();
  AudioCaptureManager* audio = commentsManager_->CurrentAudioCaptureManager();
  // The type is compared as well, so that only the capture belonging to the current comment is
  // stopped.
  if (video && CurrentCommentType() == CommentType::Video) video->StopRecordingVideo();
  if (audio && CurrentCommentType() == CommentType::Audio) audio->StopRecordingAudio();
}

void CommentsViewModel::ReviewScreenshot(CommentsManager::Picture image) {
  // Saving covers the time in which the user looks the result over. The upload itself starts
  // later, in AcceptComment.
  SetCurrentCommentingState(CommentingState::Saving);
  commentsPanel_->ReviewPictureCommentSubmission(std::move(image));
}

void CommentsViewModel::ReviewAudioComment() {
  SetCurrentCommentingState(CommentingState::Saving);
  commentsPanel_->ReviewAudioCommentSubmission(commentsManager_->AudioClip());
  ResetMicState();
}

void CommentsViewModel::ReviewVideoComment() {
  SetCurrentCommentingState(CommentingState::Saving);
  commentsPanel_->ReviewVideoCommentSubmission(commentsManager_->VideoDataFilePath());
  ResetMicState();
}

void CommentsViewModel::ReviewTextComment() {
  SetCurrentCommentingState(CommentingState::Saving);
  commentsPanel_->ReviewTextCommentSubmission();
}

void CommentsViewModel::AcceptComment(Placed placed, bool overwrite) {
  // A second accept during an upload is dropped, so that one comment isn't sent twice.
  if (!isUploading_) StartRoutine(MonitorUploadComment(placed, overwrite));
}

void CommentsViewModel::AcceptStickyNoteComment(StickyNoteComment& note) {
  StartRoutine(MonitorUploadStickyNoteComment(&note));
}

void CommentsViewModel::RejectComment() {
  // Ends the waiting for a trigger press or recording first, so that it can't go on with data that
  // is about to be cleared.
  EndCapture();
  ClearReviewingCommentData();
  CommentUploadCompleted(Guid());
  // Comes after the clearing, because None is refused as long as the draft exists.
  SetCurrentCommentingState(CommentingState::None);
}

// Like RejectComment, but it doesn't raise CommentUploadCompleted and it takes the panel back to
// the choice of type.
void CommentsViewModel::CancelCommentRecording() {
  EndCapture();
  ClearReviewingCommentData();
  SetCurrentCommentingState(CommentingState::None);
  commentsPanel_->ReturnToSelectRecordType();
}

// Leaves currentCommentingState_ alone, so callers set the state themselves afterwards. The panel
// or the manager may be absent.
void CommentsViewModel::ClearReviewingCommentData() {
  if (commentsPanel_) commentsPanel_->ClearPlaybackFiles();
  if (commentsManager_) {
    commentsManager_->ClearData();
    commentsManager_->ClearHighlightToggle();
  }
  viewedType_ = CommentType::None;
  isRecordMode_ = false;
}

void CommentsViewModel::CloseAfterUploadFinished() {
  // With a comment in the making the flag stays on, and ClearReviewingCommentData resets it later.
  if (!IsMakingComment()) isRecordMode_ = false;
}

// Viewing and listing -------------------------------------------------------------------------------------

void CommentsViewModel::AcquireCommentToView(SessionComment comment) {
  // Must come before the rest: it stops the download of the previous comment and resets the
  // highlight and avatar that are set below.
  StopViewingComment();
  // Set directly and not through PlaybackMode, which would also refresh the list.
  isPlayMode_ = true;
  // A comment without a placement type is treated like one on a selected part.
  if (comment.PlacementType == CommentsManager::COMMENT_SELECTED_PART || comment.PlacementType.empty())
    commentsManager_->SetCommentHighlight(comment.ComponentInstanceId);
  if (comment.PlacementType != CommentsManager::COMMENT_STICKY_NOTE) avatarVM_->Show(comment);
  if (!commentsPanel_->IsShowing()) commentsPanel_->SetPanelIsShowing(true);
  // The text is already in the record, so only the other types need a download.
  if (CommentsManager::GetCommentTypeFromText(comment.Type) == CommentType::Text) {
    viewedType_ = CommentType::Text;
    commentsPanel_->DisplayTextComment(comment);
  } else {
    download_ = StartRoutine(DownloadComment(comment));
  }
  SetCurrentCommentingState(CommentingState::Reviewing);
}

void CommentsViewModel::StopViewingComment() {
  if (IsMakingComment()) return;
  StopDownload();
  if (commentsPanel_) commentsPanel_->ClearPlaybackFiles();
  viewedType_ = CommentType::None;
  avatarVM_->Hide();
  commentsManager_->SetCommentHighlight("");
  // In play mode the state is kept, so going from one viewed comment to the next doesn't pass
  // through None.
  if (!isPlayMode_) SetCurrentCommentingState(CommentingState::None);
}

void CommentsViewModel::ListComments(const std::string& title, std::vector<SessionComment> comments) {
  // Checklists never reach the panel's list. The vector is this method's own copy, so the caller's
  // stays whole.
  std::erase_if(comments, [](const auto& comment) { return comment.Type == CommentsManager::COMMENT_CHECKLIST; });
  commentsPanel_->DisplayCommentsListing(std::move(comments), title);
}

void CommentsViewModel::RefreshComments(bool isInBackground) {
  // Only one refresh runs at a time, so an older answer can't overwrite a newer one.
  refresh_.Stop();
  // While a comment is being made the refresh counts as a background one, whatever the caller
  // asked for.
  refresh_ = StartRoutine(UpdateComments(isInBackground || IsMakingComment()));
}

void CommentsViewModel::PageBack() {
  // Widens the selection to all comments before the refresh fetches the list.
  commentsManager_->ShowAllComments();
  RefreshComments();
}

void CommentsViewModel::SelectComponent(MeshNodeViewModel* node) {
  commentsManager_->ComponentSelect(node);
}

void CommentsViewModel::UpdateCommentDisplayOffset(Guid id, Vec3 offset) {
  StartRoutine(MonitorUpdateCommentDisplayOffset(id, offset));
}

// Icons and hints -----------------------------------------------------------------------------------------

CommentsViewModel::Icon CommentsViewModel::GetIconForCommentType(CommentType type) const {
  switch (type) {
    case CommentType::Picture:
      return screenshotImage_;
    case CommentType::Video:
      return videoImage_;
    case CommentType::Audio:
      return audioImage_;
    case CommentType::Text:
      return textImage_;
    default:
      // A type without an icon, such as None, gives null, which callers must allow for.
      return nullptr;
  }
}

CommentsViewModel::Icon CommentsViewModel::GetIconForCommentType(const SessionComment& comment) const {
  // Tested on the text of the type, before it is turned into a CommentType, because checklists
  // have an icon of their own.
  if (comment.Type == CommentsManager::COMMENT_CHECKLIST) return checklistImage_;
  const CommentType type = CommentsManager::GetCommentTypeFromText(comment.Type);
  // Both conditions count: a picture with sticky note placement still gets the screenshot icon.
  const bool isNote = type == CommentType::Text && comment.PlacementType == CommentsManager::COMMENT_STICKY_NOTE;
  return isNote ? stickyNoteImage_ : GetIconForCommentType(type);
}

std::string CommentsViewModel::GetStartRecordingHintText(CommentType type) {
  switch (type) {
    case CommentType::Picture:
      return "Press the Pointer Trigger to take a picture";
    case CommentType::Video:
      return "Press the Pointer Trigger to start recording video";
    case CommentType::Audio:
      return "Press the Pointer Trigger to start recording audio";
    case CommentType::Text:
      return "TEXT";
    default:
      return "";
  }
}

}  // namespace brindlow
