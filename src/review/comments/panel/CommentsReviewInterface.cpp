/*
 * Shows one comment: a new one for its maker to send or reject, or a stored one to read and edit.
 * The Review methods do the display for both. The View methods first copy the stored comment to
 * currentViewingComment_, and that field tells the two uses apart. Text typed for a new comment
 * goes straight into the manager's draft, while an edit reaches a draft only in PrepareEdit.
 * Sending, refreshing and changing pages are left to the panel, so Initialise must set it first.
 */
#include "review/comments/panel/CommentsReviewInterface.h"

#include "engine/data/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "review/comments/CommentsManager.h"
#include "review/comments/CommentsMediaDisplay.h"
#include "review/comments/CommentsViewModel.h"
#include "review/comments/ICommentsSession.h"
#include "review/comments/panel/CommentsPanel.h"

using namespace engine;

namespace brindlow {

COMPONENT(CommentsReviewInterface, FIELD(backButton_).Required(), FIELD(rejectButton_).Required(),
          FIELD(attachButton_).Required(), FIELD(editButton_).Required(), FIELD(acceptEditButton_).Required(),
          FIELD(headerText_).Required(), FIELD(commentTypeIndicatorImage_).Required(),
          FIELD(commentsMediaDisplay_).Required(), METHOD(EditComment), METHOD(OnAcceptEditButtonPressed),
          METHOD(OnPageBackButtonPressed), METHOD(OnRejectButtonPressed), METHOD(OnAcceptButtonPressed))

void CommentsReviewInterface::Initialise(CommentsPanel& panel) {
  // The exchange returns the former panel, which is null only the first time. A later call
  // replaces the panel but doesn't add the listener twice.
  if (std::exchange(commentsPanel_, &panel)) return;
  commentsMediaDisplay_->CommentTextInputField()->Changed.Add(
      this, [this](const std::string&) { OnTextInputValueChanged(); });
}

void CommentsReviewInterface::SetPageActive(bool isActive) {
  Owner().SetActive(isActive);
  // Hiding the page ends the viewing of a stored comment. A new comment in the making has no
  // currentViewingComment_, so its draft is left alone here.
  if (!isActive && currentViewingComment_) LeaveCommentView();
}

// Showing -------------------------------------------------------------------------------------------------

void CommentsReviewInterface::BeginDisplay(CommentType type, const std::string& header) {
  // Drops the media of the comment shown before, so at most one of the three attachments is ever
  // set. Callers must store their own medium after this call, or it would be cleared again.
  currentCommentType_ = type;
  headerText_->SetText(header);
  attachedImage_ = nullptr;
  attachedAudio_ = nullptr;
  attachedVideoFileName_.clear();
}

void CommentsReviewInterface::ReviewPicture(Picture image, bool isReviewing, const std::string& text) {
  BeginDisplay(CommentType::Picture, "Screenshot Comment");
  attachedImage_ = std::move(image);
  commentsMediaDisplay_->ActivateCommentImage(attachedImage_);
  PrepareUIForDisplay(isReviewing, text, true);
}

void CommentsReviewInterface::ReviewText(const std::string& text, bool isReviewing) {
  BeginDisplay(CommentType::Text, "Text Comment");
  PrepareUIForDisplay(isReviewing, text, true);
}

void CommentsReviewInterface::ReviewAudio(Clip clip, bool isReviewing, const std::string& text) {
  BeginDisplay(CommentType::Audio, clip ? "Audio Comment" : "No audio was recorded!");
  attachedAudio_ = clip;
  // Without a clip the page still opens, but with the header that says so and no attach button: a
  // new comment can then only be rejected.
  PrepareUIForDisplay(isReviewing, text, clip != nullptr);
  if (clip) commentsMediaDisplay_->ShowAudioPlayback(clip);
}

void CommentsReviewInterface::ReviewVideo(const std::filesystem::path& file, bool isReviewing,
                                          const std::string& text) {
  std::error_code error;
  // For a missing file file_size sets the error and returns the largest possible number, so the
  // size test alone would pass it. An empty file gives 0 with no error and fails the first test.
  const bool isValid = std::filesystem::file_size(file, error) > 0 && !error;
  BeginDisplay(CommentType::Video, isValid ? "Video Comment" : "Video Comment: failed to record!");
  PrepareUIForDisplay(isReviewing, text, isValid);
  if (!isValid) return;
  // Stored only for a valid file. Otherwise the name stays empty from BeginDisplay, and
  // PrepareEdit has no video to send.
  attachedVideoFileName_ = file;
  commentsMediaDisplay_->ShowVideoPlayback(file);
}

void CommentsReviewInterface::ViewTextComment(const SessionComment& comment) {
  // Must be set before the display is prepared, here and in the other View methods: MayEdit and
  // the header read it, and it keeps OnTextInputValueChanged from writing the stored text into a
  // draft.
  currentViewingComment_ = comment;
  ReviewText(comment.Text, false);
}

void CommentsReviewInterface::ViewPictureComment(Picture image, const SessionComment& comment) {
  currentViewingComment_ = comment;
  ReviewPicture(std::move(image), false, comment.Text);
}

void CommentsReviewInterface::ViewAudioComment(Clip clip, const SessionComment& comment) {
  currentViewingComment_ = comment;
  ReviewAudio(std::move(clip), false, comment.Text);
}

void CommentsReviewInterface::ViewVideoComment(const std::filesystem::path& file, const SessionComment& comment) {
  currentViewingComment_ = comment;
  ReviewVideo(file, false, comment.Text);
}

// Sets every control for one of three cases. A valid new comment gets reject and attach, a stored
// one gets back, header, icon and perhaps edit, and invalid media turns off the text field, attach
// and edit. The attach state is worked out after ViewComment has been handed the text, since it
// depends on what the field holds.
void CommentsReviewInterface::PrepareUIForDisplay(bool isReviewing, const std::string& text, bool isMediaValid) {
  using enum TextCommentDisplayMode;
  commentsMediaDisplay_->ViewComment(isMediaValid ? currentCommentType_ : CommentType::None, text, isReviewing);
  SetTextCommentDisplayMode(!isMediaValid ? Off : isReviewing ? CommentCreation : ReviewComment);
  backButton_->SetActive(!isReviewing);
  rejectButton_->SetActive(isReviewing);
  attachButton_->Owner().SetActive(isReviewing && isMediaValid);
  headerText_->Owner().SetActive(!isReviewing || !isMediaValid);  // of invalid media it says what is wrong
  commentTypeIndicatorImage_->Owner().SetActive(!isReviewing);
  editButton_->SetActive(!isReviewing && isMediaValid && MayEdit());
  acceptEditButton_->SetActive(false);
  UpdateAttachButtonInteractableState();
  if (!isReviewing && currentViewingComment_) GetCommentHeader(*currentViewingComment_);
}

// Fills the header and icon rather than returning anything. An author "a<b>c" is shown as "ab>c",
// which the text can't read as a tag.
void CommentsReviewInterface::GetCommentHeader(const SessionComment& comment) {
  std::string author = comment.Author;
  std::erase(author, '<');  // or a name could begin a rich-text tag
  headerText_->SetText(
      fmt::format("<b>{}</b>\n<size=80%>({})</size>", author, CommentsManager::CreatedDateText(comment)));
  commentTypeIndicatorImage_->SetSprite(commentsPanel_->CommentsVM()->GetIconForCommentType(comment));
}

// CommentCreation shows a field that can be typed in, ReviewComment one that is read-only, and Off
// hides it. An edit of a stored comment uses CommentCreation too, so the mode alone doesn't tell
// whether a comment is new.
void CommentsReviewInterface::SetTextCommentDisplayMode(TextCommentDisplayMode mode) {
  currentDisplayMode_ = mode;
  InputField& field = *commentsMediaDisplay_->CommentTextInputField();
  field.SetInteractable(mode == TextCommentDisplayMode::CommentCreation);
  field.Owner().SetActive(mode != TextCommentDisplayMode::Off);
}

void CommentsReviewInterface::UpdateAttachButtonInteractableState() {
  // A text comment needs at least one character, and a single space is enough. Pictures, audio and
  // video may go without text.
  attachButton_->SetInteractable(currentCommentType_ != CommentType::Text || !CommentInputFieldText().empty());
}

void CommentsReviewInterface::OnTextInputValueChanged() {
  CommentDraft* draft = commentsPanel_->CommentsVM()->Manager().Draft();
  // There may be no draft. While a stored comment is shown its text must not overwrite one either,
  // so that case only updates the button.
  if (draft && !currentViewingComment_) draft->text = CommentInputFieldText();
  UpdateAttachButtonInteractableState();
}

void CommentsReviewInterface::BeginTyping() {
  commentsMediaDisplay_->CommentTextInputField()->BeginEdit();
}

const SessionComment* CommentsReviewInterface::CurrentViewingComment() const {
  return currentViewingComment_ ? &*currentViewingComment_ : nullptr;
}

const std::string& CommentsReviewInterface::CommentInputFieldText() const {
  return commentsMediaDisplay_->CommentInputFieldText();
}

// Compares with the copy taken when viewing began: "ok" changed to "ok then" counts, and typing it
// back to "ok" no longer does.
bool CommentsReviewInterface::HasChangedText() const {
  return currentViewingComment_ && currentDisplayMode_ == TextCommentDisplayMode::CommentCreation &&
         CommentInputFieldText() != currentViewingComment_->Text;
}

// Looks up the viewed comment by its id in the manager and returns it if the text differs. Only
// the text is compared, not times or media. Null means that nothing is viewed, the id isn't found
// or the texts are equal.
const SessionComment* CommentsReviewInterface::NewerComment() const {
  if (!currentViewingComment_) return nullptr;
  const SessionComment* listed = commentsPanel_->CommentsVM()->Manager().FindComment(currentViewingComment_->Id);
  return listed && listed->Text != currentViewingComment_->Text ? listed : nullptr;
}

void CommentsReviewInterface::ShowNewerText() {
  const SessionComment* newer = NewerComment();
  // Only in the read-only mode, or a refresh in the background would replace what the user is
  // typing.
  if (!newer || currentDisplayMode_ != TextCommentDisplayMode::ReviewComment) return;
  // Brings the viewed copy in line, so that NewerComment finds no difference the next time.
  currentViewingComment_->Text = newer->Text;
  commentsMediaDisplay_->ViewComment(currentCommentType_, newer->Text, false);
}

// Editing -------------------------------------------------------------------------------------------------

bool CommentsReviewInterface::MayEdit() const {
  // A session that allows editing is enough for any comment. Without one, or without that right,
  // only the author of the viewed comment may edit it.
  if (ICommentsSession::Instance && ICommentsSession::Instance->CanEditComments()) return true;
  return currentViewingComment_ &&
         CommentsManager::CheckCurrentUserMatchesCommentAuthor(currentViewingComment_->AuthorEmail);
}

void CommentsReviewInterface::OnCommentsPermissionsChanged(CommentsPermissions permissions) {
  if (currentDisplayMode_ == TextCommentDisplayMode::ReviewComment)
    editButton_->SetActive(permissions == CommentsPermissions::Edit);
}

void CommentsReviewInterface::EditComment() {
  // Makes the field interactable before BeginTyping puts the user in it at the end.
  SetTextCommentDisplayMode(TextCommentDisplayMode::CommentCreation);
  commentsMediaDisplay_->ShowTextForEditing();
  headerText_->Owner().SetActive(false);
  commentTypeIndicatorImage_->Owner().SetActive(false);
  editButton_->SetActive(false);
  acceptEditButton_->SetActive(true);
  // It may be old: the upload asks about a newer text. One that is on its way already comes sooner.
  if (commentsPanel_->CommentsVM()->Manager().IsPlaybackReady()) commentsPanel_->RefreshCommentsListing(false);
  BeginTyping();
}

// An edit is uploaded as a whole comment, with its media.
void CommentsReviewInterface::OnAcceptEditButtonPressed() {
  if (commentsPanel_->CommentsVM()->IsMakingComment()) return;  // it is on its way already
  // The panel asks first if there is a newer text, so the draft is built only in the callback,
  // from what the field holds at that moment.
  commentsPanel_->ReplaceNewerText([this] {
    PrepareEdit();
    commentsPanel_->CommentEditAccepted();
  });
}

void CommentsReviewInterface::PrepareEdit() {
  // Stays set until LeaveCommentView clears it.
  EditingExisitingComment = true;
  CommentsManager& manager = commentsPanel_->CommentsVM()->Manager();
  // The draft must be begun before its text and media are set, as Draft() can be null.
  manager.BeginDraft(currentCommentType_);
  manager.Draft()->text = CommentInputFieldText();
  if (attachedImage_) manager.SetEditImageData(attachedImage_);
  if (attachedAudio_) manager.SetAudioData({}, attachedAudio_);
  if (!attachedVideoFileName_.empty()) manager.SetVideoDataFilePath(attachedVideoFileName_);
}

// Leaving -------------------------------------------------------------------------------------------------

void CommentsReviewInterface::OnPageBackButtonPressed() {
  commentsPanel_->LeaveViewedComment([panel = commentsPanel_] { panel->ReturnToCommentsListing(); });
}

void CommentsReviewInterface::OnRejectButtonPressed() {
  commentsPanel_->CommentRejected();
}

void CommentsReviewInterface::OnAcceptButtonPressed() {
  commentsPanel_->CommentAccepted();
}

void CommentsReviewInterface::LeaveCommentView() {
  // Resets currentViewingComment_ first, so if the calls below hide this page again, SetPageActive
  // won't come back here.
  ClearCommentPlayback();
  CommentsViewModel& viewModel = *commentsPanel_->CommentsVM();
  viewModel.Manager().SetCurrentCommentInReview(Guid());
  viewModel.StopViewingComment();
  EditingExisitingComment = false;
}

void CommentsReviewInterface::ClearCommentPlayback() {
  SetTextCommentDisplayMode(TextCommentDisplayMode::Off);
  commentsMediaDisplay_->ClearMediaDisplay();
  currentViewingComment_.reset();
  // Also forgets the attached media, which a later PrepareEdit would otherwise send with another
  // comment.
  BeginDisplay(CommentType::None, "");
}

void CommentsReviewInterface::ClearVideoFile() {
  if (commentsMediaDisplay_) commentsMediaDisplay_->ClearVideoFile();
}

}  // namespace brindlow
