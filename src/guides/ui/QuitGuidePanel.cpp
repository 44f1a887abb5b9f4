/*
 * Runs the saving and leaving of a guide through one dialog. SaveGuide starts a save in the
 * GuidesManager, follows it with a progress bar and reports the result, while Leave hands over to
 * UnsavedWork. isSaving_ keeps a second SaveGuide from starting, and isAnswered_ records that the
 * guide itself needs no further question. The guide and its comments are also registered with
 * UnsavedWork, whose saves go through SaveToLeave without this dialog.
 */
#include "guides/ui/QuitGuidePanel.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/ui/Slider.h"
#include "engine/ui/UiText.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesManager.h"
#include "guides/ui/comments/GuidesCommentsPanel.h"
#include "guides/ui/GuideSnapCommentManager.h"
#include "guides/ui/GuidesUI.h"
#include "input/gestures/GesturesOff.h"
#include "ui/messages/ErrorPanelViewModel.h"

using namespace engine;

namespace brindlow {

COMPONENT(QuitGuidePanel, BASE(GuidesBasePanel), FIELD(errorPanel_).Required(), FIELD(titleText_).Required(),
          FIELD(messageText_).Required(), FIELD(yesButton_).Required(), FIELD(noButton_).Required(),
          FIELD(saveButton_).Required(), FIELD(saveAsNewButton_).Required(), FIELD(exitWithoutSavingButton_).Required(),
          FIELD(closeButton_).Required(), FIELD(sliderObject_).Required(), FIELD(slider_).Required(),
          FIELD(sliderText_).Required(), METHOD(SaveClicked), METHOD(SaveAsNewClicked), METHOD(SaveClickedOnExit),
          METHOD(SaveAsNewClickedOnExit), METHOD(ExitYesClicked), METHOD(ExitWithoutSavingClicked))

namespace {

// In seconds.
constexpr float kLeastSaveTime = 2;  // for which the bar shows
constexpr float kWaitsForSaveAt = 1.8f;
constexpr float kCompleteTime = 0.6f;
constexpr float kSavedMessageTime = 1.5f;
constexpr float kExitingTime = 0.9f;

GuidesManager& Session() {
  return *GuidesManager::Instance;
}

bool IsProtected() {
  return Session().DataManager().GuideProtected();
}

}  // namespace

void QuitGuidePanel::OnStart() {
  sliderObject_->SetActive(false);
  Initialise();
  ClosePanel();
  // The mark is only ever added to, so a guide that has been in author mode still counts as
  // authored after a switch to the test.
  Session().OnModeChange.Add(this, [this] { wasAuthored_ |= Session().IsAuthorMode(); });
  RegisterUnsavedWork();
}

void QuitGuidePanel::ShowPanel() {
  if (isSaving_) return;
  const bool isOperator = Session().IsOperatorMode();
  Open("Quit", isOperator ? OPERATOR_MESSAGE : AUTHOR_MESSAGE);
  SetCanBeClosed(true);
  ShowButtons(isOperator, !isOperator);
  MoveToSpawnPosition();
}

// A close is ignored while SaveGuide has closing turned off, so the progress of a save stays on
// view. Code that closes the panel after a save has to call SetCanBeClosed(true) first.
void QuitGuidePanel::ClosePanel() {
  if (canBeClosed_) GuidesBasePanel::ClosePanel();
}

void QuitGuidePanel::Open(const std::string& title, const std::string& message) {
  // A panel that is already up keeps its place, for instance when "Saving..." replaces the
  // question.
  if (!isShowing_) MoveToSpawnPosition();
  titleText_->SetText(title);
  messageText_->SetText(message);
  errorPanel_->Owner().SetActive(false);
  GuideSnapCommentManager::Instance->Hide();
  SetPanelIsShowing(true);
}

void QuitGuidePanel::SetCanBeClosed(bool canBeClosed) {
  canBeClosed_ = canBeClosed;
  closeButton_->SetActive(canBeClosed);
}

void QuitGuidePanel::ShowButtons(bool forOperator, bool forAuthor) {
  yesButton_->SetActive(forOperator);
  noButton_->SetActive(forOperator);
  // A protected guide can't be overwritten, which leaves its author with saving as new or exiting
  // without a save.
  saveButton_->SetActive(forAuthor && !IsProtected());
  saveAsNewButton_->SetActive(forAuthor);
  exitWithoutSavingButton_->SetActive(forAuthor);
}

void QuitGuidePanel::ShowErrorPanel(const std::string& title, const std::string& message,
                                    std::function<void()> onClose) {
  errorPanel_->ShowError(title, message, std::move(onClose), false);
}

// Saving ----------------------------------------------------------------------------------------------

// Global routines, because those of this object stop when the overlay menu hides the panels.
void QuitGuidePanel::StartSave(SaveOptions options) {
  engine::StartRoutine(RunSave(options));
}

// Wraps the task in a routine that can be started on its own. The result can be dropped, because
// SaveGuide has shown the outcome by then.
Routine QuitGuidePanel::RunSave(SaveOptions options) {
  co_await SaveGuide(options);
}

void QuitGuidePanel::ExitYesClicked() {
  if (!isSaving_) engine::StartRoutine(SaveCommentsAndExit());
}

// Comments that an author has made in the test are saved with the guide, and so they are given up with it.
void QuitGuidePanel::ExitWithoutSavingClicked() {
  if (isSaving_) return;
  // Set before the routine starts, because SaveCommentsAndExit passes the flag on to Leave, and
  // IsGuideUnsaved is false from here on.
  isAnswered_ = true;
  engine::StartRoutine(SaveCommentsAndExit());
}

Routine QuitGuidePanel::SaveCommentsAndExit() {
  if (Session().HasUnsavedComments()) {
    const SaveOptions options{.onExit = true, .commentSaving = true};
    // After a successful save this routine ends, because SaveGuide has started a new one for
    // onExit. That one checks again for unsaved comments and, finding none, goes on to Leave.
    if (co_await SaveGuide(options)) co_return;
    // Gestures stay off only for the wait, as the object ends with this block.
    const GesturesOff gesturesOff;
    co_await Until([this] { return !errorPanel_->Owner().IsActiveInHierarchy(); });  // the user reads why, and is asked
  }
  ClosePanel();
  Leave(isAnswered_);
}

Task<bool> QuitGuidePanel::SaveGuide(SaveOptions options) {
  // Reads the old flag and sets the new one in one step. A second caller gets false and leaves the
  // texts and buttons of the running save alone.
  if (std::exchange(isSaving_, true)) co_return false;
  std::optional<GesturesOff> gesturesOff;
  if (options.onExit) gesturesOff.emplace();
  Open("Save", options.commentSaving ? "Saving comments..." : "Saving...");
  SetCanBeClosed(false);
  ShowButtons(false, false);
  // A plain save of a protected guide becomes a copy. Comment saves are exempt, and so is the one
  // save that follows protecting the guide, which has to overwrite it.
  if (!options.commentSaving && !options.onProtect && !options.asNew && IsProtected()) {
    Log::Error("Can't overwrite guide. Saving as new...");
    options.asNew = true;
  }

  options.commentSaving ? Session().SaveComments() : Session().SaveGuide(options.asNew);
  const bool isSaved = co_await MonitorSaveSlider();
  if (isSaved) {
    // From here asNew tells what the save did, not what was asked for, so ShowSaved names the copy
    // even if the manager chose to make one.
    options.asNew = !options.commentSaving && Session().LastSaveWasAsNew();
    co_await ShowSaved(options);
  }
  // Both flags are reset before the exits below. ClosePanel would do nothing while closing is off,
  // and the comment save that may follow would be turned away while isSaving_ is set.
  isSaving_ = false;
  SetCanBeClosed(true);
  // A save that ended without success and without a text has nothing to report, so no error is
  // shown.
  if (!isSaved && Session().LastSaveResult().empty()) {
    ClosePanel();  // the user goes back to the guide
    co_return false;
  }
  if (!isSaved) {
    messageText_->SetText("The guide was not saved.");
    ShowErrorPanel("Error!", Session().LastSaveResult());
    co_return false;
  }
  ClosePanel();
  if (options.onExit) {
    // Saving the comments says nothing about the guide, so only a save of the guide itself counts
    // as the answer.
    isAnswered_ |= !options.commentSaving;
    engine::StartRoutine(SaveCommentsAndExit());  // a copy doesn't bring them to the guide that they are about
  }
  co_return true;
}

Task<bool> QuitGuidePanel::MonitorSaveSlider() {
  sliderObject_->SetActive(true);
  sliderText_->SetText("Saving...");
  // A quick save still shows the bar for about 2 seconds. If a save takes 5, time stops at the
  // first value of 1.8 or more, stays there until the save ends, and then runs the remaining 0.2
  // or so to leave the loop.
  for (float time = 0; time < kLeastSaveTime || Session().SaveInProgress();) {
    if (time < kWaitsForSaveAt || !Session().SaveInProgress()) time += Clock::Step();
    slider_->SetValueQuietly(Clamp01(time));
    co_await NextFrame();
  }
  const bool isSaved = Session().LastSaveSucceeded();
  if (isSaved) {
    sliderText_->SetText("Save Complete!");
    co_await Seconds(kCompleteTime);
  }
  sliderObject_->SetActive(false);
  co_return isSaved;
}

// SaveGuide awaits this with isSaving_ still set, so no other SaveGuide can start meanwhile. On
// the way out it takes 1.5 + 0.9 = 2.4 seconds.
Routine QuitGuidePanel::ShowSaved(SaveOptions options) {
  if (options.asNew)
    messageText_->SetText("Guide saved as:\n\n" + Session().LastSaveResult());
  else
    messageText_->SetText(options.commentSaving ? "Comments saved." : "Guide saved.");
  co_await Seconds(kSavedMessageTime);
  if (!options.onExit) co_return;
  messageText_->SetText("Exiting...");
  co_await Seconds(kExitingTime);
}

// Leaving ---------------------------------------------------------------------------------------------

// A guide that was saved or given up isn't asked about again, so it can't be changed behind a question about comments.
void QuitGuidePanel::Leave(bool isAnswered) {
  isAnswered_ = isAnswered;
  // Both callbacks share the one optional, so whichever runs can turn gestures on again at once,
  // without waiting for the other to be destroyed.
  const auto gesturesOff = std::make_shared<std::optional<GesturesOff>>();
  if (isAnswered) gesturesOff->emplace();
  const auto leave = [gesturesOff] {
    gesturesOff->reset();
    if (GuidesManager::Instance) Session().ExitGuides();
  };
  // The second callback makes an authored guide count as unsaved again. It holds a Ref and tests
  // it, because the panel may be gone by the time it runs.
  UnsavedWork::Instance().Leave(leave, [gesturesOff, panel = Ref(this)] {
    gesturesOff->reset();
    if (panel) panel->isAnswered_ = false;
  });
}

// The guide comes first: it takes its comments along.
void QuitGuidePanel::RegisterUnsavedWork() {
  UnsavedWork& work = UnsavedWork::Instance();
  // Even if overwriting was asked for, a protected guide is saved as new.
  const auto saveGuide = [this](UnsavedWork::SaveAs saveAs) {
    return SaveToLeave([saveAs] { Session().SaveGuide(saveAs == UnsavedWork::SaveAs::New || IsProtected()); });
  };
  work.Register(this, {.find = [this](UnsavedWork::WayOut) { return FindUnsavedGuide(); }, .save = saveGuide});
  const auto saveComments = [this](UnsavedWork::SaveAs) { return SaveToLeave([] { Session().SaveComments(); }); };
  work.Register(this, {.find = [this](UnsavedWork::WayOut) { return FindUnsavedComments(); }, .save = saveComments});
}

std::optional<UnsavedItem> QuitGuidePanel::FindUnsavedGuide() const {
  if (!Session().HasGuideData() || !IsGuideUnsaved()) return std::nullopt;
  return UnsavedItem{.name = "Guide",
                     .details = Session().DataManager().GuideName(),
                     .canOverwrite = !IsProtected(),
                     .canSaveAsNew = true};
}

std::optional<UnsavedItem> QuitGuidePanel::FindUnsavedComments() const {
  const GuidesCommentsPanel* comments = GuidesUI::CommentsPanel();
  // Text still being typed counts too, which is why SaveToLeave keeps the draft before it saves.
  const bool isUnsaved = Session().HasUnsavedComments() || (comments && comments->HasDraft());
  if (!Session().HasGuideData() || !isUnsaved) return std::nullopt;
  return UnsavedItem{.name = "Comments on the guide", .details = Session().DataManager().GuideName()};
}

// Waits for any running save before starting its own, because the manager holds only the result of
// the last save and the outcome returned here is read from it.
Task<SaveOutcome> QuitGuidePanel::SaveToLeave(std::function<void()> save) {
  GuideSnapCommentManager::Instance->Hide();  // the ghost takes over what is typed there
  if (GuidesCommentsPanel* comments = GuidesUI::CommentsPanel()) co_await comments->KeepDraft();
  while (isSaving_ || Session().SaveInProgress()) co_await NextFrame();
  const GesturesOff gesturesOff;
  save();
  while (Session().SaveInProgress()) co_await NextFrame();
  if (!Session().LastSaveSucceeded()) co_return SaveOutcome{.reason = Session().LastSaveResult()};
  co_return SaveOutcome{.isSaved = true};
}

}  // namespace brindlow
