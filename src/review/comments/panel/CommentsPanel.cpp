/*
 * Runs the comments panel: its pages, its modes and its part in the session. SetInterfaceState is
 * the centre, choosing the page, the tab and whether picked parts are heeded. Button handlers pass
 * work to the view model, which calls back to show media, progress or a draft for review. The view
 * model and the pages are joined in Initialise, and most methods rely on that. Changes of menu
 * mode, presenter and permissions arrive as events and decide whether the panel is available and
 * whether comments can be written.
 */
#include "review/comments/panel/CommentsPanel.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "review/checklists/ChecklistsManager.h"
#include "review/checklists/panel/ChecklistsPanel.h"
#include "review/comments/CommentsManager.h"
#include "review/comments/CommentsViewModel.h"
#include "review/comments/ICommentsSession.h"
#include "review/comments/panel/CommentsListingInterface.h"
#include "review/comments/panel/CommentsRecordingInterface.h"
#include "review/comments/panel/CommentsReviewInterface.h"
#include "review/comments/panel/CommentsSettingsPanel.h"
#include "review/comments/placed/CommentAttachment.h"
#include "shell/ApplicationManager.h"
#include "shell/ISessionControl.h"
#include "shell/SessionState.h"
#include "ui/keyboard/KeyboardViewModel.h"
#include "ui/menu/IMiscellaneousRow.h"
#include "ui/menu/InteractionMenuToggle.h"
#include "ui/messages/ErrorPanelViewModel.h"
#include "ui/messages/ProgressPanelViewModel.h"
#include "ui/messages/QuestionDialogViewModel.h"
#include "ui/panels/PanelPlacement.h"

using namespace engine;

namespace brindlow {

COMPONENT(CommentsPanel, BASE(BasePanelBehaviour), FIELD(reviewPageTabImage_).Required(),
          FIELD(recordPageTabImage_).Required(), FIELD(reviewPageTabButton_).Required(),
          FIELD(commentsListingPage_).Required(), FIELD(selectRecordTypePage_).Required(),
          FIELD(startRecordingPage_).Required(), FIELD(recordingInProgressPage_).Required(),
          FIELD(reviewCommentPage_).Required(), FIELD(partSelectToggle_).Required(),
          FIELD(partAttachToggle_).Required(), FIELD(stickyNoteToggle_).Required(),
          FIELD(partCommentsToggle_).Required(), FIELD(startRecordingCommentTypeIndicatorImage_).Required(),
          FIELD(startRecordingHintText_).Required(), FIELD(videoCommentRecordButton_).Required(),
          FIELD(passiveUserRecordBlockingPanel_).Required(), FIELD(commentsSettingsPanel_).Required(),
          FIELD(questionDialog_).Required(), FIELD(progressPanel_).Required(), FIELD(errorPanel_).Required(),
          FIELD(audioButtonIconImage_).Required(), FIELD(audioCommentAvailableSprite_).Required(),
          FIELD(audioCommentUnavailableSprite_).Required(), METHOD(OnReviewPageTabButtonPressed),
          METHOD(OnRecordPageTabButtonPressed), METHOD(OnSettingsButtonPressed), METHOD(OnCommentTextButtonPressed),
          METHOD(OnCommentPictureButtonPressed), METHOD(OnCommentVideoButtonPressed),
          METHOD(OnCommentAudioButtonPressed), METHOD(OnCancelRecordingCreationButtonPressed),
          METHOD(OnPartSelectToggleValueChanged), METHOD(OnPartAttachToggleValueChanged),
          METHOD(OnStickyNoteToggleValueChanged), METHOD(OnPartCommentsToggleValueChanged))

using enum CommentsPanel::InterfaceState;

namespace {

// Without the layout, which is saved by who presents when a comment is stored.
Routine SaveSessionAlone() {
  if (ISessionControl::Instance) co_await ISessionControl::Instance->SaveSession();
}

}  // namespace

void CommentsPanel::InitialiseInstance() {
  Instance = this;
  ICommentsToggles::Instance = this;
}

// Sets the panel up once; later calls return at the first line. The end of the method relies on
// everything before it, since choosing a page already uses the view model and the pages.
void CommentsPanel::Initialise(CommentsViewModel& viewModel) {
  if (commentsVM_) return;
  InitialiseInstance();
  // Set before the pages are initialised, because the listing page takes the view model from this
  // panel for its buttons.
  commentsVM_ = &viewModel;
  viewModel.SetLinkedPanel(*this);
  commentsListingPage_->Initialise(*this);
  recordingInProgressPage_->Initialise(*this);
  reviewCommentPage_->Initialise(*this);
  InitialisePanel();
  SetSummonPanelAction([this] {
    StepAsideForMenu(*this);
    const ChecklistsManager* checklists = ChecklistsManager::Instance;
    if (checklists && checklists->Panel()) StepAsideFor(*this, *checklists->Panel());
  });
  if (InteractionMenuManager* menu = InteractionMenuManager::Instance) {
    menu->MenuModeChanged.Add(this, &CommentsPanel::OnMenuModeChanged);
    // The event reports only later changes, so the present mode is applied by hand. The presenter
    // state is treated the same way below.
    OnMenuModeChanged(menu->InteractionMenuMode());
  }
  SessionState& session = SessionState::Instance();
  session.PresenterChanged.Add(this, &CommentsPanel::OnPresenterStateChanged);
  OnPresenterStateChanged(session.IsPresenter());
  session.CommentsPermissionsChanged.Add(this, &CommentsPanel::OnCommentsPermissionsChanged);
  SetInterfaceState(CommentListing);
  videoCommentRecordButton_->SetInteractable(false);  // videos are recorded for checklist steps only
}

// Removes the handlers that Initialise added, or the events would go on calling a destroyed panel.
// The menu manager may already be gone by then.
void CommentsPanel::DestroyPanel() {
  if (InteractionMenuManager::Instance) InteractionMenuManager::Instance->MenuModeChanged.RemoveAll(this);
  SessionState::Instance().PresenterChanged.RemoveAll(this);
  SessionState::Instance().CommentsPermissionsChanged.RemoveAll(this);
  BasePanelBehaviour::DestroyPanel();
}

void CommentsPanel::SetPanelIsShowing(bool isShowing) {
  BasePanelBehaviour::SetPanelIsShowing(isShowing);
  // The base class may show or hide the panel before Initialise has run; there is no view model to
  // enable then.
  if (!commentsVM_) return;
  isShowing ? commentsVM_->Enable() : commentsVM_->Disable();
  if (!isShowing) ClearMenuToggles();
  // A label left waiting while the panel was hidden gets its mode's toggle back. The permission is
  // then applied again, which clears the modes if the user may no longer write.
  if (isShowing && Manager().HasWaitingLabel()) {  // which its mode can discard
    partAttachToggle_->SetToggleState(true, false);
    SetCommentsBlockingPanel(CanWriteComments());
  }
  // A refresh that was put off while the listing was out of sight is made up for now.
  if (IsListingOnShow() && shouldRefreshCommentsListing_) RefreshCommentsListing(true);
}

void CommentsPanel::OnMenuModeChanged(InteractionMenuMode mode) {
  SetPanelIsAvailable(IsInSession(mode));
}

CommentsViewModel* CommentsPanel::CommentsVM() const {
  return commentsVM_;
}

// Needs the view model, so it must not be called before Initialise. Methods that can run earlier
// test commentsVM_ first.
CommentsManager& CommentsPanel::Manager() const {
  return commentsVM_->Manager();
}

ProgressPanelViewModel* CommentsPanel::ProgressPanel() const {
  return progressPanel_;
}

ErrorPanelViewModel* CommentsPanel::ErrorPanel() const {
  return errorPanel_;
}

void CommentsPanel::OpenIfAway() {
  if (!IsShowing() && IsAvailable()) ShowPanel();
}

// Opens the panel if it can, since the error is shown inside it. The callback holds a reference
// and tests it, because the panel may be destroyed while the error is still open.
void CommentsPanel::ShowError(const std::string& title, const std::string& message) {
  OpenIfAway();
  errorPanel_->ShowError(title, message, [panel = engine::Ref(this)] {
    if (panel) panel->ClearMenuToggles();
  });
}

void CommentsPanel::Ask(const std::string& question, std::function<void()> onYes) {
  KeyboardViewModel::CloseForCapture();  // it would lie over the question
  questionDialog_->Show(question, QuestionDialogViewModel::Buttons::YesNo, std::move(onYes));
}

void CommentsPanel::CloseQuestion() {
  if (questionDialog_->Owner().IsActiveInHierarchy()) questionDialog_->Cancel();
}

// Pages ---------------------------------------------------------------------------------------------------

void CommentsPanel::SetInterfaceState(InterfaceState state) {
  // The new state is stored while the old one is compared, so whatever the toggles set off already
  // sees the new page. Leaving the choice of kinds ends part selection.
  if (std::exchange(currentInterfaceState_, state) == SelectRecordType) partSelectToggle_->SetToggleState(false, false);
  // The filter by part belongs to the review tab, so any page of the record tab switches it off.
  if (state != CommentListing && state != ViewingComment) partCommentsToggle_->SetToggleState(false, false);
  // Picked parts are heeded in two cases only: while choosing a kind, and in the listing when it
  // follows the picked part. During a recording, for example, a pick changes nothing.
  Manager().IgnoreSelections(state != SelectRecordType && !(state == CommentListing && PartCommentsToggleOn()));
  const CommentType type = commentsVM_->CurrentCommentType();
  if (state == StartRecording) {
    startRecordingCommentTypeIndicatorImage_->SetSprite(commentsVM_->GetIconForCommentType(type));
    startRecordingHintText_->SetText(CommentsViewModel::GetStartRecordingHintText(type));
  }
  if (state == Recording) recordingInProgressPage_->DisplayProgress(type);
  // Comes before the blocking panel is set, which depends on the tab that ShowPages works out.
  ShowPages();
  SetCommentsBlockingPanel(CanWriteComments());
  if (state == CommentListing && shouldRefreshCommentsListing_) RefreshCommentsListing(true);
}

// Switches each page on or off from the one state, so no page can be left over from before. Six
// states share five pages: reviewing a draft and viewing a comment use the same page under
// different tabs.
void CommentsPanel::ShowPages() {
  const InterfaceState state = currentInterfaceState_;
  commentsListingPage_->SetPageActive(state == CommentListing);
  selectRecordTypePage_->SetActive(state == SelectRecordType);
  startRecordingPage_->SetActive(state == StartRecording);
  recordingInProgressPage_->Owner().SetActive(state == Recording);
  reviewCommentPage_->SetPageActive(state == ReviewBeforeSubmission || state == ViewingComment);
  inReviewTab_ = state == CommentListing || state == ViewingComment;
  reviewPageTabImage_->SetEnabled(inReviewTab_);
  recordPageTabImage_->SetEnabled(!inReviewTab_);
  // A recording can't be left through the tab; it has to end first.
  reviewPageTabButton_->SetInteractable(state != Recording);
}

// True for a new comment in the making and for changed text of an existing one. RequestComment
// refuses to open another comment while this holds.
bool CommentsPanel::HasIncompleteComment() const {
  return commentsVM_ && (commentsVM_->IsMakingComment() || HasChangedComment());
}

void CommentsPanel::ReturnToCommentsListing() {
  SetInterfaceState(CommentListing);
  // An empty id stands for no comment in review.
  Manager().SetCurrentCommentInReview(Guid());
}

void CommentsPanel::SetInterfaceStateForCommentCreation(CommentType type) {
  OpenIfAway();
  // Text needs no recording, so it goes straight to the page where it is typed. The other kinds
  // wait for the trigger press first.
  SetInterfaceState(type == CommentType::Text ? ReviewBeforeSubmission : StartRecording);
}

// Before a recording has started there is nothing to lose, so it is cancelled without a question.
// If a comment is still being made after that, the user is asked, and the listing opens only on a
// yes.
void CommentsPanel::OnReviewPageTabButtonPressed() {
  if (inReviewTab_) return;
  if (currentInterfaceState_ == StartRecording) CancelRecordingCreation();
  if (!commentsVM_->IsMakingComment()) return SetInterfaceState(CommentListing);
  PresentLeavingRecordingQuestion([this] {
    // Rejecting ends on the choice of kinds, so the listing has to be set after it, not before.
    CommentRejected();
    SetInterfaceState(CommentListing);
    ClearMenuToggles();
  });
}

void CommentsPanel::OnRecordPageTabButtonPressed() {
  if (!inReviewTab_) return;
  // Asks first if the viewed comment has changed text; without changes the page switches at once.
  LeaveViewedComment([this] {
    commentsSettingsPanel_->SetPanelIsShowing(false);
    SetInterfaceState(SelectRecordType);
  });
}

void CommentsPanel::OnSettingsButtonPressed() {
  commentsSettingsPanel_->SetPanelIsShowing(true);
}

// Listing and viewing -------------------------------------------------------------------------------------

void CommentsPanel::DisplayCommentsListing(std::vector<SessionComment> comments, const std::string& title) {
  commentsListingPage_->SetComments(std::move(comments), title);
  reviewCommentPage_->ShowNewerText();
}

// The flag is cleared first because this call fulfils it. The view model takes the opposite sense:
// force as true arrives there as false.
void CommentsPanel::RefreshCommentsListing(bool force) {
  if (!commentsVM_) return;
  shouldRefreshCommentsListing_ = false;
  commentsVM_->RefreshComments(!force);
}

// Takes the same way as a pressed entry, through the listing page and back to RequestComment.
void CommentsPanel::ListingPanelCommentSelected(const SessionComment& comment) {
  commentsListingPage_->CommentSelected(comment);
}

// Taken by value, so it stays valid if the list it came from is replaced meanwhile. The request is
// dropped while another comment is unfinished, which protects the user's text.
void CommentsPanel::RequestComment(SessionComment comment) {
  if (HasIncompleteComment()) return;
  commentsSettingsPanel_->SetPanelIsShowing(false);
  commentsVM_->AcquireCommentToView(comment);
  Manager().SetCurrentCommentInReview(comment.Id);
}

// Like the other display methods, it fills the page before the state brings it up, so the previous
// comment doesn't appear first.
void CommentsPanel::DisplayTextComment(const SessionComment& comment) {
  reviewCommentPage_->ViewTextComment(comment);
  SetInterfaceState(ViewingComment);
}

void CommentsPanel::DisplayPictureComment(const SessionComment& comment, Picture image) {
  reviewCommentPage_->ViewPictureComment(std::move(image), comment);
  SetInterfaceState(ViewingComment);
}

void CommentsPanel::DisplayAudioComment(const SessionComment& comment, Clip clip) {
  reviewCommentPage_->ViewAudioComment(std::move(clip), comment);
  SetInterfaceState(ViewingComment);
}

void CommentsPanel::DisplayVideoComment(const SessionComment& comment, const std::filesystem::path& file) {
  reviewCommentPage_->ViewVideoComment(file, comment);
  SetInterfaceState(ViewingComment);
}

void CommentsPanel::StopViewingComment() {
  commentsVM_->StopViewingComment();
}

void CommentsPanel::ClearPlaybackFiles() {
  // The page is tested because playback files may be cleared when it no longer exists.
  if (reviewCommentPage_) reviewCommentPage_->ClearVideoFile();
}

const SessionComment* CommentsPanel::CurrentViewingComment() const {
  return reviewCommentPage_->CurrentViewingComment();
}

bool CommentsPanel::EditingExistingComment() const {
  return reviewCommentPage_->EditingExisitingComment;
}

// Counts only while an existing comment is viewed. The same page holds the text of a new comment,
// which IsMakingComment accounts for.
bool CommentsPanel::HasChangedComment() const {
  return currentInterfaceState_ == ViewingComment && reviewCommentPage_->HasChangedText();
}

void CommentsPanel::PrepareEdit() {
  reviewCommentPage_->PrepareEdit();
}

bool CommentsPanel::HasNewerText() const {
  return reviewCommentPage_->NewerComment();
}

// Without a newer text onYes runs at once; otherwise the dialog decides. Only the copy for the
// question loses its '<', so "a<b" is shown as "ab" and the comment itself is not altered.
void CommentsPanel::ReplaceNewerText(std::function<void()> onYes) {
  const SessionComment* newer = reviewCommentPage_->NewerComment();
  if (!newer) return onYes();
  std::string text = newer->Text;
  std::erase(text, '<');  // or it could begin a rich-text tag
  Ask(fmt::format("The text was changed meanwhile:\n\"{}\"\nDo you want to replace it?", text), std::move(onYes));
}

// Every way out of a viewed comment that could lose changes should pass its next step in here. It
// runs immediately when nothing has changed.
void CommentsPanel::LeaveViewedComment(std::function<void()> onLeft) {
  if (!HasChangedComment()) return onLeft();
  Ask("Do you want to discard your changes?", std::move(onLeft));
}

// Making a comment ----------------------------------------------------------------------------------------

void CommentsPanel::StartCommentCreation(CommentType type) {
  // The cast gives null for no label and for labels of another class, which have no overlay
  // message to set.
  if (auto* label = dynamic_cast<CommentAttachment*>(Manager().CurrentCommentAttachment()))
    label->SetOverlayMessage("Follow the steps on the panel to complete and upload comment");
  switch (type) {
    case CommentType::Picture:
      return commentsVM_->PictureComment();
    case CommentType::Video:
      return commentsVM_->VideoComment();
    case CommentType::Audio:
      return commentsVM_->AudioComment();
    case CommentType::Text:
      return commentsVM_->TextComment();
    default:
      Log::Error("Unhandled Comment Type");
      SetInterfaceStateForCommentCreation(type);
  }
}

void CommentsPanel::SetRecordingProgress(float fraction) {
  recordingInProgressPage_->SetProgress(fraction);
}

void CommentsPanel::StopRecordingRequested() {
  commentsVM_->StopRecording();
}

// As with the other kinds, the panel is opened, the page filled with the medium and an empty text,
// and only then the state changed to show it.
void CommentsPanel::ReviewPictureCommentSubmission(Picture image) {
  OpenIfAway();
  reviewCommentPage_->ReviewPicture(std::move(image), true, "");
  SetInterfaceState(ReviewBeforeSubmission);
}

void CommentsPanel::ReviewTextCommentSubmission() {
  OpenIfAway();
  reviewCommentPage_->ReviewText("", true);
  SetInterfaceState(ReviewBeforeSubmission);
  // Typing begins last, when the page it belongs to has been switched on.
  reviewCommentPage_->BeginTyping();
}

void CommentsPanel::ReviewAudioCommentSubmission(Clip clip) {
  OpenIfAway();
  reviewCommentPage_->ReviewAudio(std::move(clip), true, "");
  SetInterfaceState(ReviewBeforeSubmission);
}

void CommentsPanel::ReviewVideoCommentSubmission(const std::filesystem::path& file) {
  OpenIfAway();
  reviewCommentPage_->ReviewVideo(file, true, "");
  SetInterfaceState(ReviewBeforeSubmission);
}

const std::string& CommentsPanel::CommentInputFieldText() const {
  return reviewCommentPage_->CommentInputFieldText();
}

// A question still open is cancelled first, since its yes could discard a comment that is already
// being sent. The false marks a new comment; CommentEditAccepted passes true to overwrite the old
// one.
void CommentsPanel::CommentAccepted() {
  CloseQuestion();
  commentsVM_->AcceptComment(TakeLabel(), false);
}

void CommentsPanel::CommentEditAccepted() {
  CloseQuestion();
  commentsVM_->AcceptComment(TakeLabel(), true);
}

// Finishes a repositioning of the label as if its accept button had been pressed, then hands the
// label over for upload. Null means a comment without a label. SendComment uses it too, so saving
// on leaving treats the label like the accept buttons do.
BasePlacedComment* CommentsPanel::TakeLabel() {
  BasePlacedComment* label = Manager().CurrentCommentAttachment();
  if (label) label->OnAcceptDraggableRepositionButtonPressed();
  return label;
}

// Discards a new comment and returns to the choice of kinds. Callers that want another page must
// set it afterwards.
void CommentsPanel::CommentRejected() {
  CloseQuestion();
  partAttachToggle_->SetToggleState(false, false);
  commentsVM_->RejectComment();
  SetInterfaceState(SelectRecordType);
}

void CommentsPanel::CancelRecordingCreation() {
  partAttachToggle_->SetToggleState(false, false);
  commentsVM_->CancelCommentRecording();
}

void CommentsPanel::PresentLeavingRecordingQuestion(std::function<void()> onYes) {
  Ask("Do you want to discard this Comment?", std::move(onYes));
}

void CommentsPanel::SetAudioCommentAvailable(bool isAvailable) {
  audioButtonIconImage_->SetSprite(isAvailable ? audioCommentAvailableSprite_ : audioCommentUnavailableSprite_);
}

// The modes -----------------------------------------------------------------------------------------

std::vector<Ref<InteractionMenuToggle>> CommentsPanel::Toggles() const {
  return {partSelectToggle_, partAttachToggle_, stickyNoteToggle_, partCommentsToggle_};
}

// A follower's menu has no toggle group, so the other modes are switched off here. So is the shared pointer: the
// trigger press would also place a pin.
void CommentsPanel::BeginMode(const InteractionMenuToggle* toggle) {
  SwitchOffTogglesBut(toggle);
  if (SessionState::Instance().IsFollower() && IMiscellaneousRow::Instance)
    IMiscellaneousRow::Instance->SetPointerState(false);
}

// Entries may be null and are skipped. The toggle to keep is recognised by its address, so it must
// be one from Toggles().
void CommentsPanel::SwitchOffTogglesBut(const InteractionMenuToggle* kept) {
  for (InteractionMenuToggle* toggle : Toggles())
    if (toggle && toggle != kept) toggle->SetToggleState(false, false);
}

bool CommentsPanel::PartAttachToggleOn() const {
  return partAttachToggle_->IsOn();
}

bool CommentsPanel::StickyNoteToggleOn() const {
  return stickyNoteToggle_->IsOn();
}

bool CommentsPanel::PartCommentsToggleOn() const {
  return partCommentsToggle_->IsOn();
}

// Turning the mode on ends the others before the application enters it. Turning it off ends only
// this mode, as for the attach and note toggles below.
void CommentsPanel::OnPartSelectToggleValueChanged(bool isOn) {
  if (isOn) BeginMode(partSelectToggle_);
  ApplicationManager::Instance().SetCommentsPartSelectMode(isOn);
}

void CommentsPanel::OnPartAttachToggleValueChanged(bool isOn) {
  if (isOn) BeginMode(partAttachToggle_);
  ApplicationManager::Instance().SetCommentsPartAttachMode(isOn);
}

void CommentsPanel::OnStickyNoteToggleValueChanged(bool isOn) {
  if (isOn) BeginMode(stickyNoteToggle_);
  ApplicationManager::Instance().SetCommentsStickyNoteMode(isOn);
}

// Of the part that is picked next, the listing shows the comments.
void CommentsPanel::OnPartCommentsToggleValueChanged(bool isOn) {
  // Follows the rule of SetInterfaceState for the listing: picks are heeded there only while this
  // mode is on.
  Manager().IgnoreSelections(!isOn);
  if (isOn) {
    BeginMode(partCommentsToggle_);
    commentsVM_->ViewComments(true);
  } else if (currentInterfaceState_ == CommentListing) {
    // Still in the listing, so the filtered view is left and the user stays among the comments.
    commentsVM_->ViewComments(false);
    commentsVM_->PageBack();
  } else {  // a comment that is on show stays
    ApplicationManager::Instance().SetCommentsPartSelectMode(false);
    Manager().ShowAllComments();
  }
}

// The key names the toggle group; the same key must be given to DisbandActionGroupLinking to take
// the toggles out again. Both need an existing menu manager.
void CommentsPanel::EstablishActionGroupLinking(const std::string& key) {
  InteractionMenuManager::Instance->AddToInteractionToggleGroup(key, Toggles());
}

void CommentsPanel::DisbandActionGroupLinking(const std::string& key) {
  InteractionMenuManager::Instance->RemoveFromInteractionToggleGroup(key, Toggles());
}

// The session ---------------------------------------------------------------------------------------------

bool CommentsPanel::CanWriteComments() {
  // Without a session nobody may write.
  return ICommentsSession::Instance && ICommentsSession::Instance->CanWriteComments();
}

// Applies the permission to the panel. A comment in the making is not discarded when the
// permission goes; the user is told, and its modes stay on while it is unfinished. In the review
// tab the blocking panel stays off, but the modes are cleared all the same.
void CommentsPanel::SetCommentsBlockingPanel(bool mayWrite) {
  if (!mayWrite && commentsVM_->IsMakingComment())
    ShowError("Comments Permissions", "Permission to write comments has been revoked.");
  passiveUserRecordBlockingPanel_->SetActive(!inReviewTab_ && !mayWrite);
  if (!mayWrite && !HasIncompleteComment()) ClearMenuToggles();  // the blocking panel only covers them
}

void CommentsPanel::OnCommentsPermissionsChanged(CommentsPermissions permissions) {
  // The presenter may write whatever the permissions say.
  SetCommentsBlockingPanel(permissions != CommentsPermissions::None || SessionState::Instance().IsPresenter());
  reviewCommentPage_->OnCommentsPermissionsChanged(permissions);
}

void CommentsPanel::OnPresenterStateChanged(bool isPresenter) {
  // Modes end when the user's role really changes; a repeated report of the same role leaves them
  // on.
  if (std::exchange(isHost_, isPresenter) != isPresenter) ClearMenuToggles();
  SetCommentsBlockingPanel(isPresenter || CanWriteComments());
  // Makes up for a save that was due while another user, or nobody, presented. The flag is reset
  // in the same step, so it is done once.
  if (isPresenter && std::exchange(mustSaveSession_, false)) engine::StartRoutine(SaveSessionAlone());
}

void CommentsPanel::NotifyCommentsChanged() {
  SaveCurrentSession();
  RefreshCommentsListing(false);
}

// For a change reported by the session, which reaches its sender too. The sender skips the
// refresh, while the save still depends only on whether the list changed.
void CommentsPanel::NotifyCommentsChanged(ClientId client, bool hasListingChanged) {
  if (hasListingChanged) SaveCurrentSession();
  if (!ICommentsSession::Instance->IsLocalClient(client)) RefreshCommentsListing(false);
}

// Only the presenter saves. The session can then be opened again with its comments. There may be none just now, so the
// next one does so too.
void CommentsPanel::SaveCurrentSession() {
  // Everyone but the presenter only remembers that a save is due. If a follower receives a change
  // and becomes presenter later, OnPresenterStateChanged finds the flag and saves then.
  mustSaveSession_ = !SessionState::Instance().IsPresenter();
  if (!mustSaveSession_ && ISessionControl::Instance)
    engine::StartRoutine(ISessionControl::Instance->AutoSaveCurrentSession());
}

}  // namespace brindlow
