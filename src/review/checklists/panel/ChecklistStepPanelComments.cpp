/*
 * Shows a step's text comment and its attached session comment, and runs the recording and viewing
 * of the latter through the comments panel. Recording starts a draft there and leaves a callback
 * on it, which writes the uploaded comment's id into the step. Viewing goes the other way: the id
 * stored in the step is fetched from the web and the result is handed to the panel. Both paths
 * give way to a comment that is still unfinished.
 */
#include "review/checklists/panel/ChecklistStepPanelComments.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "review/checklists/ChecklistsManager.h"
#include "review/comments/CommentsViewModel.h"
#include "review/comments/panel/CommentsPanel.h"
#include "web/WebClientManager.h"

using namespace engine;

namespace brindlow {

namespace {

// Besides answering, it shows the error itself, so a caller that gets true has only to stop.
bool IsAnotherUnfinished(const CommentsPanel& panel) {
  if (!panel.HasIncompleteComment()) return false;
  ChecklistsManager::Instance->ShowError("Attached Comment",
                                         "Another comment isn't finished yet.\nUpload or discard it first.");
  return true;
}

}  // namespace

COMPONENT(ChecklistStepPanelComments, BASE(ChecklistStepPanelPage), FIELD(hostInterfaceElements_).Required(),
          FIELD(textCommentInputGroup_).Required(), FIELD(predefinedCommentResponsesGroup_).Required(),
          FIELD(commentInputField_).Required(), FIELD(viewCommentButton_).Required(),
          FIELD(viewCommentButtonText_).Required(), FIELD(predefinedResponsesToggle_).Required(),
          FIELD(predefinedResponsesToggleOnGraphic_).Required(), FIELD(predefinedResponseButtonParent_).Required(),
          FIELD(responseTemplate_).Required(), FIELD(exampleResponses_), METHOD(OnPredefinedResponsesButtonPressed),
          METHOD(OnChecklistCommentInputFieldEndEdit), METHOD(CommentsScreenshot), METHOD(CommentsVideo),
          METHOD(CommentsAudio), METHOD(OnViewAttachedSessionCommentButtonPressed))

void ChecklistStepPanelComments::UpdateInterfaceForStep() {
  // Others than the host see the comment but can't write it: the field is both read-only and not
  // interactable for them.
  const bool isHost = ChecklistsManager::Instance->IsHost();
  hostInterfaceElements_->SetActive(isHost);
  commentInputField_->SetReadOnly(!isHost);
  commentInputField_->SetInteractable(isHost);
  // A refresh may come while the host is typing, and the unfinished text must not be replaced by
  // the stored one.
  ShowUnlessEdited(*commentInputField_, currentStep_->Comment);

  const bool hasComment = currentStep_->HasAttachedSessionComment();
  viewCommentButton_->SetInteractable(hasComment);
  viewCommentButtonText_->SetText(hasComment ? "View Attached Comment" : "No Attached Comment");

  predefinedResponsesToggle_->SetActive(!exampleResponses_.empty());
  // The step's comment goes along to each button, which marks itself when its response is the same
  // text. The index i is valid because as many buttons are asked for as there are responses.
  instantiatedPredefinedResponseButtons_.Show(
      *responseTemplate_, *predefinedResponseButtonParent_, exampleResponses_.size(),
      [this](StepPredefinedCommentResponseButton& button, size_t i) {
        button.SetLinkedResponse(exampleResponses_[i], *this, currentStep_->Comment);
      });
}

// The text comment ----------------------------------------------------------------------------------------

void ChecklistStepPanelComments::OnChecklistCommentInputFieldEndEdit(const std::string& text) {
  // Leaving a step ends a running edit too, so this can be called without the user confirming. The
  // text is dropped when there is no manager or the user isn't the host.
  if (ChecklistsManager::Instance && ChecklistsManager::Instance->IsHost()) currentStep_->SetComment(text);
}

// The ready-made responses and the input field take turns: exactly one of the two groups is
// switched on.
void ChecklistStepPanelComments::SetShowingPredefinedResponsesState(bool isShowing) {
  showingPredefinedResponses_ = isShowing;
  predefinedResponsesToggleOnGraphic_->SetActive(isShowing);
  predefinedCommentResponsesGroup_->SetActive(isShowing);
  textCommentInputGroup_->SetActive(!isShowing);
}

// Recording a session comment -----------------------------------------------------------------------------

// The upload is told to the step that is on show now, whichever is by then.
void ChecklistStepPanelComments::RecordComment(void (CommentsViewModel::*begin)()) {
  // The panel is opened before the check, so when another comment is unfinished the user has it in
  // view together with the error.
  CommentsPanel* panel = OpenCommentsPanel();
  if (!panel || IsAnotherUnfinished(*panel)) return;
  Log::Warning("Entered comment record mode from Checklist Step Panel");
  CommentsViewModel& workflow = *panel->CommentsVM();
  // A comment under review is in playback, which has to end before a new one begins.
  if (workflow.CurrentCommentingState() == CommentsViewModel::CommentingState::Reviewing) workflow.PlaybackMode(false);
  (workflow.*begin)();
  workflow.SetRecordModeState(true);
  // Set after begin has run, so that it lands on the draft of this recording. The step is held
  // weakly: the callback doesn't keep it alive, and if it is gone when the upload ends, the id is
  // dropped.
  workflow.Manager().Draft()->onUploaded = [step = std::weak_ptr(currentStep_)](Guid id) {
    Log::Warning("In OnSessionCommentCompleted with comment GUID = {}", id.ToText());
    if (const Checklist::Step attached = step.lock()) attached->SetAttachedSessionCommentGUID(id.ToText());
  };
}

// With a comment that is being made already, which comes first. None before the comments are ready.
CommentsPanel* ChecklistStepPanelComments::OpenCommentsPanel() {
  CommentsPanel* panel = CommentsPanel::Instance;
  if (!panel || !panel->CommentsVM()) return nullptr;
  if (!panel->IsShowing()) panel->ShowPanel();
  return panel;
}

void ChecklistStepPanelComments::CommentsScreenshot() {
  RecordComment(&CommentsViewModel::PictureComment);
}

void ChecklistStepPanelComments::CommentsVideo() {
  RecordComment(&CommentsViewModel::VideoComment);
}

void ChecklistStepPanelComments::CommentsAudio() {
  RecordComment(&CommentsViewModel::AudioComment);
}

// Viewing it ----------------------------------------------------------------------------------------------

void ChecklistStepPanelComments::OnViewAttachedSessionCommentButtonPressed() {
  // Stops an earlier request that may still be waiting, so that its late reply can't open a
  // comment after this one.
  viewing_.Stop();
  viewing_ = StartRoutine(ViewComment(currentStep_->AttachedSessionCommentGUID));
}

// The id is taken by value because the routine runs on after its caller has returned; a reference
// could dangle past the co_await.
Routine ChecklistStepPanelComments::ViewComment(std::string id) {
  Log::Warning("Requesting view of session comment with GUID {}", id);
  const Reply<SessionComment> reply = co_await WebClientManager::Instance()->GetCommentAsync(id);
  if (!reply) {
    // A failed reply without an error text is taken to mean that the comment no longer exists.
    const std::string reason = reply.Error.empty() ? "It has been deleted." : reply.Error;
    co_return ChecklistsManager::Instance->ShowError("Attached Comment", "The comment can't be shown.\n" + reason);
  }
  Log::Info("Got comment with author = {}, sessionName = {}", reply.Result->Author, reply.Result->SessionName);
  // Looked up after the wait and not before, since the panel and its state may have changed
  // meanwhile. If another comment is unfinished by now, the fetched one isn't requested.
  CommentsPanel* panel = OpenCommentsPanel();
  if (panel && !IsAnotherUnfinished(*panel)) panel->RequestComment(*reply.Result);
}

}  // namespace brindlow
