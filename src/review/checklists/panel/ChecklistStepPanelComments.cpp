#include "review/checklists/panel/ChecklistStepPanelComments.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "review/checklists/ChecklistsManager.h"
#include "review/comments/CommentsViewModel.h"
#include "review/comments/panel/CommentsPanel.h"
#include "shell/ApplicationManager.h"
#include "web/WebClientManager.h"

using namespace engine;

namespace brindlow {

using CommentingState = CommentsViewModel::CommentingState;

COMPONENT(ChecklistStepPanelComments, BASE(ChecklistStepPanelPage), FIELD(hostInterfaceElements_).Required(),
          FIELD(textCommentInputGroup_).Required(), FIELD(predefinedCommentResponsesGroup_).Required(),
          FIELD(commentInputField_).Required(), FIELD(viewCommentButton_).Required(),
          FIELD(viewCommentButtonText_).Required(), FIELD(predefinedResponsesToggle_).Required(),
          FIELD(predefinedResponsesToggleOnGraphic_).Required(), FIELD(predefinedResponseButtonParent_).Required(),
          FIELD(responseTemplate_).Required(), FIELD(exampleResponses_), METHOD(OnPredefinedResponsesButtonPressed),
          METHOD(OnChecklistCommentInputFieldEndEdit), METHOD(CommentsScreenshot), METHOD(CommentsVideo),
          METHOD(CommentsAudio), METHOD(OnViewAttachedSessionCommentButtonPressed))

// None while a comment is being recorded or saved.
static CommentsViewModel* IdleWorkflow() {
  CommentsViewModel* workflow = ApplicationManager::Instance().CommentsVM();
  if (!workflow || workflow->IsUploading()) return nullptr;  // an edit is uploaded while the state is Reviewing
  const CommentingState state = workflow->CurrentCommentingState();
  return state == CommentingState::Recording || state == CommentingState::Saving ? nullptr : workflow;
}

void ChecklistStepPanelComments::UpdateInterfaceForStep() {
  const bool isHost = ChecklistsManager::Instance->IsHost();
  hostInterfaceElements_->SetActive(isHost);
  commentInputField_->SetReadOnly(!isHost);
  commentInputField_->SetInteractable(isHost);
  ShowUnlessEdited(*commentInputField_, currentStep_->Comment);

  const bool hasComment = currentStep_->HasAttachedSessionComment();
  viewCommentButton_->SetInteractable(hasComment);
  viewCommentButtonText_->SetText(hasComment ? "View Attached Comment" : "No Attached Comment");

  predefinedResponsesToggle_->SetActive(!exampleResponses_.empty());
  instantiatedPredefinedResponseButtons_.Show(
      *responseTemplate_, *predefinedResponseButtonParent_, exampleResponses_.size(),
      [this](StepPredefinedCommentResponseButton& button, size_t i) {
        button.SetLinkedResponse(exampleResponses_[i], *this, currentStep_->Comment);
      });
}

// The text comment ----------------------------------------------------------------------------------------

void ChecklistStepPanelComments::OnChecklistCommentInputFieldEndEdit(const std::string& text) {
  if (ChecklistsManager::Instance && ChecklistsManager::Instance->IsHost()) currentStep_->SetComment(text);
}

void ChecklistStepPanelComments::SetShowingPredefinedResponsesState(bool isShowing) {
  showingPredefinedResponses_ = isShowing;
  predefinedResponsesToggleOnGraphic_->SetActive(isShowing);
  predefinedCommentResponsesGroup_->SetActive(isShowing);
  textCommentInputGroup_->SetActive(!isShowing);
}

// Recording a session comment -----------------------------------------------------------------------------

void ChecklistStepPanelComments::CommentsScreenshot() {
  if (CommentsViewModel* workflow = EnterCommentRecordMode()) workflow->PictureComment();
}

void ChecklistStepPanelComments::CommentsVideo() {
  if (CommentsViewModel* workflow = EnterCommentRecordMode()) workflow->VideoComment();
}

void ChecklistStepPanelComments::CommentsAudio() {
  if (CommentsViewModel* workflow = EnterCommentRecordMode()) workflow->AudioComment();
}

CommentsViewModel* ChecklistStepPanelComments::EnterCommentRecordMode() {
  if (CommentsPanel::Instance && !CommentsPanel::Instance->IsShowing()) CommentsPanel::Instance->ShowPanel();
  CommentsViewModel* workflow = IdleWorkflow();
  if (!workflow) return nullptr;
  LeaveCommentRecordMode();
  if (workflow->CurrentCommentingState() == CommentingState::Reviewing) workflow->PlaybackMode(false);
  Log::Warning("Entered comment record mode from Checklist Step Panel");
  workflow->SetRecordModeState(true);
  workflow->CommentUploadCompleted.Add(this, &ChecklistStepPanelComments::OnSessionCommentUploadCompleted);
  workflow->CommentCancelled.Add(this, &ChecklistStepPanelComments::LeaveCommentRecordMode);
  return workflow;
}

void ChecklistStepPanelComments::LeaveCommentRecordMode() {
  CommentsViewModel* workflow = ApplicationManager::Instance().CommentsVM();
  if (!workflow) return;
  workflow->CommentUploadCompleted.RemoveAll(this);
  workflow->CommentCancelled.RemoveAll(this);
  workflow->CloseAfterUploadFinished();
}

void ChecklistStepPanelComments::OnSessionCommentUploadCompleted(Guid id) {
  Log::Warning("In OnSessionCommentCompleted with comment GUID = {}", id.ToText());
  LeaveCommentRecordMode();
  if (id.IsEmpty()) return Log::Warning("On Session comment complete returned an empty comment GUID");
  currentStep_->SetAttachedSessionCommentGUID(id.ToText());
}

// Viewing it ----------------------------------------------------------------------------------------------

void ChecklistStepPanelComments::OnViewAttachedSessionCommentButtonPressed() {
  if (!IdleWorkflow()) return;
  viewing_.Stop();
  viewing_ = StartRoutine(ViewComment(currentStep_->AttachedSessionCommentGUID));
}

Routine ChecklistStepPanelComments::ViewComment(std::string id) {
  Log::Warning("Requesting view of session comment with GUID {}", id);
  const Reply<SessionComment> reply = co_await WebClientManager::Instance()->GetCommentAsync(id);
  if (!reply) co_return;
  Log::Info("Got comment with author = {}, sessionName = {}", reply.Result->Author, reply.Result->SessionName);
  if (CommentsViewModel* workflow = IdleWorkflow()) workflow->AcquireCommentToView(*reply.Result);
}

}  // namespace brindlow
