/*
 * Carries a comment from the choice of its type to upload or rejection, and shows stored ones.
 * BeginComment sets the state to Recording and the Review methods to Saving; accepting then starts
 * an upload routine, while rejecting or cancelling clears the capture and goes back to None. The
 * manager holds the captured data and the panel presents it, so SetLinkedPanel has to come before
 * a comment is begun or viewed. Viewing runs through AcquireCommentToView and StopViewingComment,
 * which share the type and state fields with recording.
 */
#include "review/comments/BaseCommentsViewModel.h"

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

FIELDS(BaseCommentsViewModel, FIELD(commentsManager_).Required(), FIELD(avatarVM_).Required(),
       FIELD(screenshotImage_).Required(), FIELD(textImage_).Required(), FIELD(audioImage_).Required(),
       FIELD(videoImage_).Required(), FIELD(stickyNoteImage_).Required(), FIELD(checklistImage_).Required(),
       METHOD(OnTextCommentDoneButton), METHOD(PageBack))

namespace {

void ResetMicState() {
  if (IMiscellaneousRow::Instance) IMiscellaneousRow::Instance->ResetMicState();
}

}  // namespace

// State ---------------------------------------------------------------------------------------------------

void BaseCommentsViewModel::SetCurrentCommentingState(CommentingState state) {
  // Changes of state go through here so that the host lock follows them: the host may change in
  // None and Reviewing, but not while a comment is being recorded or saved.
  currentCommentingState_ = state;
  ApplicationManager::Instance().SetCanChangeHost(state == CommentingState::None ||
                                                  state == CommentingState::Reviewing);
}

void BaseCommentsViewModel::RecordingStateChanged(bool isRecording) {
  SetCurrentCommentingState(isRecording ? CommentingState::Recording : CommentingState::None);
}

void BaseCommentsViewModel::ReviewingStateChanged(bool isReviewing) {
  SetCurrentCommentingState(isReviewing ? CommentingState::Reviewing : CommentingState::None);
}

void BaseCommentsViewModel::PlaybackMode(bool isOn) {
  // Stores the new mode and compares it with the old, so a repeated call does nothing. The flag
  // has its new value by the time StopViewingComment reads it to decide whether the state returns
  // to None.
  if (std::exchange(isPlayMode_, isOn) == isOn) return;
  isOn ? RefreshComments() : StopViewingComment();
  ReviewingStateChanged(isOn);
}

void BaseCommentsViewModel::ViewComments(bool isOn) {
  ApplicationManager::Instance().SetCommentsPartSelectMode(isOn);
  PlaybackMode(isOn);
}

void BaseCommentsViewModel::Enable() {
  if (avatarVM_) avatarVM_->SetVisualsEnabledState(true);
}

void BaseCommentsViewModel::Disable() {
  if (avatarVM_) avatarVM_->SetVisualsEnabledState(false);
}

CommentsPanel* BaseCommentsViewModel::LinkedCommentsPanel() const {
  return commentsPanel_;
}

void BaseCommentsViewModel::SetLinkedPanel(CommentsPanel& panel) {
  commentsPanel_ = &panel;
  panel.SetAudioCommentAvailable(true);
}

CommentsManager& BaseCommentsViewModel::Manager() const {
  return *commentsManager_;
}

// Making a comment ----------------------------------------------------------------------------------------

void BaseCommentsViewModel::BeginComment(CommentType type) {
  // First, since the end of a viewing resets the type and the state.
  if (commentsPanel_->CurrentViewingComment()) commentsPanel_->ReturnToSelectRecordType();
  // A comment may still be downloading with nothing in the panel yet. It has to be stopped before
  // the state becomes Recording, since StopViewingComment does nothing from then on.
  if (download_.IsRunning()) StopViewingComment();
  SetCurrentCommentingState(CommentingState::Recording);
  commentType_ = type;
  commentsPanel_->SetInterfaceStateForCommentCreation(type);
}

void BaseCommentsViewModel::TextComment() {
  BeginComment(CommentType::Text);
  // Text has no trigger press at which to take the pose, so it is taken here for CreateComment to
  // read at upload.
  commentsManager_->CaptureUserAndPointer();
  commentsPanel_->ReviewTextCommentSubmission();
}

void BaseCommentsViewModel::StopRecording() {
  if (!commentsManager_) return;
  VideoCaptureManager* video = commentsManager_->CurrentVideoCaptureManager();
  AudioCaptureManager* audio = commentsManager_->CurrentAudioCaptureManager();
  // Only the capture that matches the current type is stopped; for pictures and text there is
  // nothing to stop.
  if (video && commentType_ == CommentType::Video) video->StopRecordingVideo();
  if (audio && commentType_ == CommentType::Audio) audio->StopRecordingAudio();
}

void BaseCommentsViewModel::ReviewScreenshot(BaseCommentsManager::Picture image) {
  // The Saving state keeps StopViewingComment from clearing the playback files and the highlight
  // while the user decides.
  SetCurrentCommentingState(CommentingState::Saving);
  commentsPanel_->ReviewPictureCommentSubmission(std::move(image));
}

void BaseCommentsViewModel::ReviewAudioComment() {
  SetCurrentCommentingState(CommentingState::Saving);
  commentsPanel_->ReviewAudioCommentSubmission(commentsManager_->AudioClip());
  ResetMicState();
}

void BaseCommentsViewModel::ReviewVideoComment() {
  SetCurrentCommentingState(CommentingState::Saving);
  commentsPanel_->ReviewVideoCommentSubmission(commentsManager_->VideoDataFilePath());
  ResetMicState();
}

void BaseCommentsViewModel::ReviewTextComment() {
  SetCurrentCommentingState(CommentingState::Saving);
  commentsPanel_->ReviewTextCommentSubmission();
}

void BaseCommentsViewModel::AcceptComment(Placed placed, bool overwrite) {
  // A second press during an upload is dropped, so the same capture isn't sent twice.
  if (!isUploading_) StartRoutine(MonitorUploadComment(placed, overwrite));
}

void BaseCommentsViewModel::AcceptStickyNoteComment(StickyNoteComment& note) {
  // Not held back by isUploading_, as a note carries its own pose and does not need the shared
  // capture.
  StartRoutine(MonitorUploadStickyNoteComment(&note));
}

void BaseCommentsViewModel::RejectComment() {
  // Ends the capture while its managers still exist, since ClearReviewingCommentData has them
  // destroyed. The default id passed on afterwards stands for an end without an uploaded comment.
  EndCapture();
  ClearReviewingCommentData();
  CommentUploadCompleted(Guid());
  SetCurrentCommentingState(CommentingState::None);
}

void BaseCommentsViewModel::CancelCommentRecording() {
  ClearReviewingCommentData();
  SetCurrentCommentingState(CommentingState::None);
  commentsPanel_->ReturnToSelectRecordType();
  CommentCancelled();
}

void BaseCommentsViewModel::ClearReviewingCommentData() {
  if (commentsPanel_) commentsPanel_->ClearPlaybackFiles();
  if (commentsManager_) {
    commentsManager_->ClearData();
    commentsManager_->ClearHighlightToggle();
  }
  commentType_ = CommentType::None;
}

// Viewing and listing -------------------------------------------------------------------------------------

void BaseCommentsViewModel::AcquireCommentToView(SessionComment comment) {
  // The previous comment is stopped first, because that clears the highlight and hides the avatar,
  // both of which are set up below.
  StopViewingComment();
  // Set directly, since PlaybackMode would also start a listing. A later PlaybackMode(false) still
  // ends the viewing.
  isPlayMode_ = true;
  // A record without a placement type is treated as one on a selected part.
  if (comment.PlacementType == BaseCommentsManager::COMMENT_SELECTED_PART || comment.PlacementType.empty())
    commentsManager_->SetCommentHighlight(comment.ComponentInstanceId);
  if (comment.PlacementType != BaseCommentsManager::COMMENT_STICKY_NOTE) avatarVM_->Show(comment);
  if (!commentsPanel_->IsShowing()) commentsPanel_->SetPanelIsShowing(true);
  if (BaseCommentsManager::GetCommentTypeFromText(comment.Type) == CommentType::Text) {
    commentType_ = CommentType::Text;
    commentsPanel_->DisplayTextComment(comment);
  } else {
    // The handle is kept so that BeginComment can see a download that is still running. Text needs
    // none, as it is already in the record.
    download_ = StartRoutine(DownloadComment(comment));
  }
  SetCurrentCommentingState(CommentingState::Reviewing);
}

void BaseCommentsViewModel::StopViewingComment() {
  // While recording or saving, the type, the highlight and the playback files belong to the new
  // comment and must not be reset.
  if (IsRecording() || currentCommentingState_ == CommentingState::Saving) return;
  StopDownload();
  if (commentsPanel_) commentsPanel_->ClearPlaybackFiles();
  commentType_ = CommentType::None;
  avatarVM_->Hide();
  commentsManager_->SetCommentHighlight("");
  if (!isPlayMode_) SetCurrentCommentingState(CommentingState::None);
}

void BaseCommentsViewModel::ListComments(const std::string& title, std::vector<SessionComment> comments) {
  std::erase_if(comments, [](const auto& comment) { return comment.Type == BaseCommentsManager::COMMENT_CHECKLIST; });
  commentsPanel_->DisplayCommentsListing(std::move(comments), title);
}

void BaseCommentsViewModel::RefreshComments() {
  // Only one listing runs at a time; otherwise an older one that finished late could replace the
  // newer.
  refresh_.Stop();
  refresh_ = StartRoutine(UpdateComments());
}

void BaseCommentsViewModel::PageBack() {
  commentsManager_->ShowAllComments();
  RefreshComments();
}

void BaseCommentsViewModel::SelectComponent(MeshNodeViewModel* node) {
  commentsManager_->ComponentSelect(node);
}

void BaseCommentsViewModel::UpdateCommentDisplayOffset(Guid id, Vec3 offset) {
  StartRoutine(MonitorUpdateCommentDisplayOffset(id, offset));
}

// Icons and hints -----------------------------------------------------------------------------------------

BaseCommentsViewModel::Icon BaseCommentsViewModel::GetIconForCommentType(CommentType type) const {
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
      return nullptr;
  }
}

BaseCommentsViewModel::Icon BaseCommentsViewModel::GetIconForCommentType(const SessionComment& comment) const {
  // Checklists are told by their raw type, before it is converted. A sticky note is uploaded with
  // the text type, so only its placement type tells it from a plain text comment.
  if (comment.Type == BaseCommentsManager::COMMENT_CHECKLIST) return checklistImage_;
  const CommentType type = BaseCommentsManager::GetCommentTypeFromText(comment.Type);
  const bool isNote = type == CommentType::Text && comment.PlacementType == BaseCommentsManager::COMMENT_STICKY_NOTE;
  return isNote ? stickyNoteImage_ : GetIconForCommentType(type);
}

// The hints cover the three types that a trigger press records. Text starts directly in
// TextComment, and a type without a case gets an empty hint.
std::string BaseCommentsViewModel::GetStartRecordingHintText(CommentType type) {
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
