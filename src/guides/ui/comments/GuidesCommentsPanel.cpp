/*
 * Runs the views of the comments panel: start, text or picture entry, the list, and a single
 * comment. Most views begin with BeginView, which clears the previous one, and then turn on the
 * parts they need. A draft consists of the input's text, the displayed picture, commentType_ and
 * draftStep_, and it counts only while the details footer is active. AcceptComment starts
 * SaveComment, which has the manager add the comment; UpdateProgressPanel then returns to the
 * start view or, after a failure, reopens the draft.
 */
#include "guides/ui/comments/GuidesCommentsPanel.h"

#include "engine/core/Clock.h"
#include "engine/data/Fields.h"
#include "engine/data/Text.h"
#include "engine/math/Math.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "guides/model/GuideData.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesManager.h"
#include "guides/model/StepTracker.h"
#include "guides/ui/comments/GuidesCommentEntry.h"
#include "guides/ui/comments/GuidesCommentsManager.h"
#include "ui/messages/ErrorPanelViewModel.h"
#include "ui/messages/ProgressPanelViewModel.h"
#include "web/IsPlatformEnabled.h"

using namespace engine;

namespace brindlow {

COMPONENT(GuidesCommentsPanel, BASE(GuidesBasePanel), FIELD(commentsManager_).Required(), FIELD(errorPanel_).Required(),
          FIELD(progressPanel_).Required(), FIELD(pictureDisplay_).Required(), FIELD(detailsFooter_).Required(),
          FIELD(commentSavedFooter_).Required(), FIELD(reviewHeader_).Required(), FIELD(photoContainer_).Required(),
          FIELD(commentListContainer_).Required(), FIELD(authorAndDate_).Required(), FIELD(nextPageButton_).Required(),
          FIELD(previousPageButton_).Required(), FIELD(acceptButton_).Required(), FIELD(reviewButton_).Required(),
          FIELD(pictureCommentButton_).Required(), FIELD(textCommentButton_).Required(),
          FIELD(commentInput_).Required(), FIELD(instructionsText_).Required(), FIELD(headerText_).Required(),
          FIELD(authorText_).Required(), FIELD(dateText_).Required(), FIELD(pageText_).Required(),
          FIELD(commentEntries_), FIELD(textIcon_), FIELD(pictureIcon_), FIELD(videoIcon_),
          METHOD(RecordTextCommentClicked), METHOD(RecordPictureCommentClicked), METHOD(RecordVideoCommentClicked),
          METHOD(AcceptComment), METHOD(RejectComment), METHOD(ReviewCommentsClicked), METHOD(NextPage),
          METHOD(PreviousPage))

namespace {

constexpr float kProgressTime = 1.5f, kSavedMessageTime = 0.9f;  // seconds
constexpr const char* kSendingHint = "Comments are sent when you leave the guide.";
constexpr const char* kOfflineHint = "You are offline. To save the comment, connect when you leave the guide.";

}  // namespace

void GuidesCommentsPanel::OnStart() {
  for (GuidesCommentEntry* entry : commentEntries_)
    entry->Initialise(*this, [this](Guid commentId) { ReviewExistingComment(commentId); });
  // A change of mode hides the panel, which also ends a pending capture.
  GuidesManager::Instance->OnModeChange.Add(this, &GuidesCommentsPanel::OnModeChange);
  commentInput_->Changed.Add(this, &GuidesCommentsPanel::OnTextChanged);
  Initialise();
}

void GuidesCommentsPanel::ShowPanel() {
  // A running save or an open draft keeps its view. Without either, a list or comment left open
  // earlier gives way to the start view.
  if (!saving_.IsRunning() && !HasDraft()) ShowStartView();  // another panel may have taken its place meanwhile
  MoveToSpawnPosition();
  GuidesBasePanel::ShowPanel();
}

void GuidesCommentsPanel::SetPanelIsShowing(bool isShowing) {
  // This ends the wait for the trigger or the photo, but leaves the input and the picture display
  // alone, so ShowPanel can still find a draft in them.
  if (!isShowing) commentsManager_->DiscardComment();
  GuidesBasePanel::SetPanelIsShowing(isShowing);
}

// Views -----------------------------------------------------------------------------------------------

void GuidesCommentsPanel::ShowStartView() {
  BeginView(GuideCommentType::None, {});
}

// The capture and the picture load are stopped before anything is cleared, since either could
// otherwise finish later and put its picture into the new view.
void GuidesCommentsPanel::BeginView(GuideCommentType type, const std::string& header) {
  commentsManager_->DiscardComment();
  pictureLoad_.Stop();
  DeactivateAll();
  commentInput_->SetTextQuietly({});
  pictureDisplay_->SetTexture(nullptr);
  commentType_ = type;
  draftStep_ = {};
  headerText_->SetText(header);
  headerText_->Owner().SetActive(!header.empty());
  SetButtonsUsable(true);
}

// The header text and previousPageButton_ are not touched here: BeginView sets the one, and the
// list and comment views set the other.
void GuidesCommentsPanel::DeactivateAll() {
  for (SceneObject* area : {detailsFooter_, commentSavedFooter_, reviewHeader_, photoContainer_, commentListContainer_,
                            authorAndDate_, nextPageButton_})
    area->SetActive(false);
  commentInput_->Owner().SetActive(false);
  instructionsText_->Owner().SetActive(false);
}

// In author mode only the review button can be used, otherwise only the two comment buttons.
// Passing false turns off all three.
void GuidesCommentsPanel::SetButtonsUsable(bool areUsable) {
  const bool isAuthor = GuidesManager::Instance->IsAuthorMode();
  reviewButton_->SetInteractable(areUsable && isAuthor);
  textCommentButton_->SetInteractable(areUsable && !isAuthor);
  pictureCommentButton_->SetInteractable(areUsable && !isAuthor);
}

// Shows the text for editing or for reading. When it is only to be read, an empty text hides the
// input altogether.
void GuidesCommentsPanel::ShowInput(bool isEditable) {
  commentInput_->Owner().SetActive(isEditable || !commentInput_->Text().empty());
  commentInput_->SetReadOnly(!isEditable);
  // HasDraft looks at this footer, so it must be set before the state of the accept button is
  // worked out.
  detailsFooter_->SetActive(isEditable);
  acceptButton_->SetInteractable(HasDraft());
  const bool isOnline = IsPlatformAnswering();
  // A hint appears in operator mode and whenever the platform doesn't answer. An operator who is
  // online reads kSendingHint, and anyone offline reads kOfflineHint.
  if (!isEditable || (isOnline && !GuidesManager::Instance->IsOperatorMode())) return;  // an author saves the guide
  instructionsText_->SetText(isOnline ? kSendingHint : kOfflineHint);
  instructionsText_->Owner().SetActive(true);
}

void GuidesCommentsPanel::ShowPicture(std::shared_ptr<Texture> picture) {
  // The null test has to come before the move, which leaves the pointer empty.
  photoContainer_->SetActive(picture != nullptr);
  pictureDisplay_->SetTexture(std::move(picture));
}

// Commenting ------------------------------------------------------------------------------------------

void GuidesCommentsPanel::RecordTextCommentClicked() {
  BeginView(GuideCommentType::Text, TEXT_HEADERTEXT);
  ShowInput(true);
}

void GuidesCommentsPanel::RecordPictureCommentClicked() {
  BeginView(GuideCommentType::Picture, PICTURE_HEADERTEXT);
  instructionsText_->SetText(PICTURE_INSTRUCTIONS);
  instructionsText_->Owner().SetActive(true);
  // Has to follow BeginView, which makes the button usable again.
  pictureCommentButton_->SetInteractable(false);  // the ray may still rest on it, and would begin anew
  commentsManager_->PrepareToRecordComment();
}

bool GuidesCommentsPanel::IsPictureButton(const SceneObject* object) const {
  return object && object->IsSelfOrBelow(&pictureCommentButton_->Owner());
}

void GuidesCommentsPanel::RecordVideoCommentClicked() {
  BeginView(GuideCommentType::Video, VIDEO_HEADERTEXT);
  instructionsText_->SetText(VIDEO_INSTRUCTIONS);
  instructionsText_->Owner().SetActive(true);
}

void GuidesCommentsPanel::ReviewNewPictureComment(std::shared_ptr<Texture> picture, Guid stepId) {
  // BeginView would be wrong here: it would stop the capture routine that is making this call, and
  // it would reset commentType_, which SaveComment needs to be Picture.
  DeactivateAll();
  draftStep_ = stepId;
  // Goes before ShowInput, which enables the accept button only if HasDraft finds a picture or a
  // text.
  ShowPicture(std::move(picture));
  ShowInput(true);
  SetButtonsUsable(false);
}

// The other kinds of comment rest until the draft is saved or discarded.
void GuidesCommentsPanel::OnTextChanged(const std::string& text) {
  // The first character fixes the step, and later edits keep it. If a text begun on step 2 is
  // finished on step 3, it belongs to step 2; if it is wiped and no picture is shown, the next
  // character takes the step that is current then.
  if (text.empty() && !pictureDisplay_->Texture())
    draftStep_ = {};
  else if (draftStep_.IsEmpty())
    draftStep_ = StepTracker::Instance->CurrentStep();
  SetButtonsUsable(!HasDraft());
  acceptButton_->SetInteractable(HasDraft());
}

// The manager runs it: closing the panel must not lose the comment.
void GuidesCommentsPanel::AcceptComment() {
  // A second press during a save does nothing, so the same draft isn't added twice.
  if (!saving_.IsRunning()) saving_ = commentsManager_->StartRoutine(SaveComment());
}

bool GuidesCommentsPanel::HasDraft() const {
  // The footer tells a draft from a stored comment on show, which fills the same input and picture
  // display.
  return detailsFooter_->IsActive() && (!commentInput_->Text().empty() || pictureDisplay_->Texture());
}

Task<> GuidesCommentsPanel::KeepDraft() {
  // The wait also covers a save that was already running. It ends after a failed save too, with
  // the draft open again, so its end doesn't prove that the comment was added.
  if (HasDraft()) AcceptComment();
  while (saving_.IsRunning()) co_await NextFrame();
}

Routine GuidesCommentsPanel::SaveComment() {
  const bool isOnline = IsPlatformAnswering();
  progressPanel_->ShowProgress(isOnline ? "Saving comment..." : "Adding comment...");
  commentSavedFooter_->Get<UiText>()->SetText(isOnline ? "Comment saved." : "Comment added, but not saved yet.");
  progressPanel_->SetProgress(0);
  // Hides the footer, so HasDraft is false during the save, while the text and picture stay in
  // place for another try.
  ShowInput(false);
  SetButtonsUsable(false);
  bool isSaved = false;
  const Guid step = draftStep_.IsEmpty() ? StepTracker::Instance->CurrentStep() : draftStep_;
  // A type other than these two leaves isSaved false and ends in the error message.
  if (commentType_ == GuideCommentType::Text)
    isSaved = co_await commentsManager_->SaveTextComment(commentInput_->Text(), step);
  else if (commentType_ == GuideCommentType::Picture)
    isSaved = co_await commentsManager_->SavePictureComment(commentInput_->Text(), pictureDisplay_->Texture(), step);
  co_await UpdateProgressPanel(isSaved);
}

Routine GuidesCommentsPanel::UpdateProgressPanel(bool result) {
  // The save is already over, so the bar runs on time alone. It reads 0.495 after half a second,
  // reaches 0.99 after one second and rests there until kProgressTime is up.
  for (float elapsed = 0; elapsed < kProgressTime; elapsed += Clock::Step()) {
    progressPanel_->SetProgress(Clamp01(elapsed) * 0.99f);
    co_await NextFrame();
  }
  progressPanel_->SetProgress(1);
  if (!result) {
    // Brings the footer back, which makes the kept text and picture a draft again. The panel is
    // then shown in case it was closed during the save.
    ShowInput(true);
    SetPanelIsShowing(true);
    co_return errorPanel_->ShowError("Error:", "Comment saving failed. \n Try again.", nullptr, false);
  }
  commentSavedFooter_->SetActive(true);
  co_await Seconds(kSavedMessageTime);
  // Only now are the saved text and picture cleared, and the message goes with them.
  ShowStartView();
}

// Reviewing -------------------------------------------------------------------------------------------

void GuidesCommentsPanel::ReviewCommentsClicked(bool fromComment) {
  BeginView(GuideCommentType::None, {});
  if (!fromComment) pager_.SetPage(0);
  PopulateReviewPanel();
  reviewHeader_->SetActive(true);
  commentListContainer_->SetActive(true);
}

void GuidesCommentsPanel::PopulateReviewPanel() {
  const std::vector<Data::Comment*> comments = GuideData().Comments();
  // The list is fetched anew on each call, so the pager must learn the current count before it
  // picks the page.
  pager_.SetCount(static_cast<int>(comments.size()));
  const auto page = pager_.PageOf(comments);
  // Rows past the end of the page are hidden. With 8 comments at 6 a page, the second page fills
  // two rows.
  for (size_t row = 0; row < commentEntries_.size(); ++row)
    row < page.size() ? commentEntries_[row]->Show(page[row]->CommentId()) : commentEntries_[row]->Hide();
  pageText_->SetText(comments.empty() ? "No comments" : pager_.Text());
  nextPageButton_->SetActive(pager_.HasNext());
  previousPageButton_->SetActive(pager_.HasPrevious());
}

void GuidesCommentsPanel::NextPage() {
  pager_.Next();
  PopulateReviewPanel();
}

void GuidesCommentsPanel::PreviousPage() {
  // The button serves two views: while the list is hidden it leads back to it, and passing true
  // keeps the page number.
  if (!commentListContainer_->IsActive()) return ReviewCommentsClicked(true);
  pager_.Previous();
  PopulateReviewPanel();
}

void GuidesCommentsPanel::ReviewExistingComment(Guid commentId) {
  const GuideDataManager& guide = GuideData();
  BeginView(GuideCommentType::None,
            StepTracker::Instance->GetTaskAndStepStringFromStepId(guide.GetCommentStepId(commentId)));
  authorText_->SetText(guide.GetCommentAuthor(commentId));
  dateText_->SetText(DateText(guide.GetCommentDate(commentId), GuidesCommentEntry::kDatePattern));
  // Set quietly, because OnTextChanged would take the stored text for the start of a draft and
  // fill draftStep_.
  commentInput_->SetTextQuietly(guide.GetCommentText(commentId));
  // Follows the text, because a read-only input is shown only if it has one.
  ShowInput(false);
  pageText_->SetText({});
  for (SceneObject* area : {authorAndDate_, reviewHeader_, previousPageButton_}) area->SetActive(true);
  // The text can be read while the picture loads. Keeping the handle lets BeginView stop the load
  // when another view opens.
  pictureLoad_ = commentsManager_->StartRoutine(LoadPicture(commentId));
}

Routine GuidesCommentsPanel::LoadPicture(Guid commentId) {
  // Without a picture the result is null, and the photo area stays hidden.
  ShowPicture(co_await commentsManager_->GetTextureFromComment(commentId));
}

std::shared_ptr<Sprite> GuidesCommentsPanel::GetIconForCommentType(Guid commentId) const {
  using enum GuideCommentType;
  // A type without an icon, such as None, gives null.
  const GuideCommentType type = GuideData().GetCommentType(commentId);
  return type == Text ? textIcon_ : type == Picture ? pictureIcon_ : type == Video ? videoIcon_ : nullptr;
}

}  // namespace brindlow
