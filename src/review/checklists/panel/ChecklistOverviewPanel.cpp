/*
 * Shows a checklist's texts and a preview row for each step, and writes accepted edits back to
 * that same shared checklist. Initialise connects the edit groups and the manager's step events;
 * DisplayOverview then supplies the checklist that those handlers use. Both the edit group and the
 * prompt for a new name end in OnChecklistNameChangeApplied, which applies a name only after the
 * uniqueness check and CheckNameValidity. Until a required name is accepted, the prompt takes the
 * place of the content.
 */
#include "review/checklists/panel/ChecklistOverviewPanel.h"

#include "engine/data/Fields.h"
#include "engine/data/Text.h"
#include "engine/ui/InputField.h"
#include "review/checklists/ChecklistsManager.h"
#include "ui/keyboard/InputFieldSelectBehaviour.h"
#include "ui/widgets/InputFieldEditGroup.h"

using namespace engine;

namespace brindlow {

COMPONENT(ChecklistOverviewPanel, FIELD(checklistNameEditGroup_).Required(),
          FIELD(checklistSummaryEditGroup_).Required(), FIELD(checklistDescriptionEditGroup_).Required(),
          FIELD(scrollArea_).Required(), FIELD(contentGroup_).Required(), FIELD(stepPreviewContainer_).Required(),
          FIELD(adhocAddNewStepButton_).Required(), FIELD(forceNewNameGroup_).Required(),
          FIELD(forceNewNameInputField_).Required(), FIELD(rowTemplate_).Required(),
          METHOD(OnForceNewNameAcceptButtonPressed), METHOD(OnAdhocAddNewStepButtonPressed))

void ChecklistOverviewPanel::Initialise() {
  ChecklistsManager& manager = *ChecklistsManager::Instance;
  // The added step itself isn't needed, since the rows are filled again from the whole checklist.
  // That also covers an insertion in the middle, which moves the later steps.
  manager.StepAdded.Add(this, [this](Checklist::Step) { RefreshPreviewRows(); });
  manager.StepRemoved.Add(this, &ChecklistOverviewPanel::RefreshPreviewRows);
  forceNewNameInputField_->InputField()->Submitted.Add(this,
                                                       &ChecklistOverviewPanel::OnForceNewNameAcceptButtonPressed);
  // This handler and those below look up checklist_ when they run, so one registration serves
  // whichever checklist is on display. None of them may run before the first DisplayOverview.
  checklistNameEditGroup_->ValueEditAccepted.Add(this, &ChecklistOverviewPanel::OnChecklistNameChangeApplied);
  checklistSummaryEditGroup_->ValueEditAccepted.Add(this,
                                                    [this](const std::string& text) { checklist_->SetSummary(text); });
  checklistDescriptionEditGroup_->ValueEditAccepted.Add(
      this, [this](const std::string& text) { checklist_->SetDescription(text); });
}

void ChecklistOverviewPanel::DisplayOverview(std::shared_ptr<Checklist> checklist, bool isHostNewInstance) {
  // Must come first and must not be null, because the refreshes below read from it without a
  // check.
  checklist_ = std::move(checklist);
  UpdateInputFieldEditGroupEditStates();
  RefreshTextDisplays();
  RefreshPreviewRows();
  forceNewNameInputField_->InputField()->SetText("");
  SetNewNameRequired(isHostNewInstance);
  // The prompt was only just switched on, so its field is selected at the end of the frame. A
  // panel that is hidden in the hierarchy starts no routine.
  if (isHostNewInstance && Owner().IsActiveInHierarchy()) StartRoutine(SelectInputFieldAfterFrame());
}

void ChecklistOverviewPanel::UpdateInputFieldEditGroupEditStates() {
  const ChecklistsManager& manager = *ChecklistsManager::Instance;
  // The rights differ: a host may rename the checklist, but its summary and description can be
  // changed only by someone who can author.
  checklistNameEditGroup_->SetCanEdit(manager.IsHost());
  checklistSummaryEditGroup_->SetCanEdit(manager.CanAuthor());
  checklistDescriptionEditGroup_->SetCanEdit(manager.CanAuthor());
}

void ChecklistOverviewPanel::RefreshTextDisplays() {
  checklistNameEditGroup_->SetText(checklist_->Name);
  checklistSummaryEditGroup_->SetText(checklist_->Summary);
  checklistDescriptionEditGroup_->SetText(checklist_->Description);
}

// Steps ---------------------------------------------------------------------------------------------------

void ChecklistOverviewPanel::RefreshPreviewRows() {
  const ChecklistsManager& manager = *ChecklistsManager::Instance;
  instantiatedPreviewRows_.Show(*rowTemplate_, *stepPreviewContainer_, checklist_->Steps.size(),
                                [&](ChecklistStepPreviewRow& row, size_t i) {
                                  row.SetStep(checklist_->Steps[i]);
                                  row.SetButtonInteractableState(manager.IsHost());
                                });
  adhocAddNewStepButton_->SetActive(manager.CanAuthor());
  // Repeated after each refresh, so that rows which Show has added don't come after the button
  // among its siblings.
  adhocAddNewStepButton_->SetAsLastSibling();
}

void ChecklistOverviewPanel::OnAdhocAddNewStepButtonPressed() {
  // The row isn't made here; it comes from RefreshPreviewRows when the manager reports StepAdded.
  ChecklistsManager::Instance->AddNewStepAtEnd(ChecklistsManager::Instance->GetDefaultAdhocStep());
  StartRoutine(ScrollToBottomAfterDelay());
}

Routine ChecklistOverviewPanel::ScrollToBottomAfterDelay() {
  co_await EndOfFrame();
  co_await EndOfFrame();  // the new row is laid out by now
  scrollArea_->SetVerticalPosition(0);
}

// The name ------------------------------------------------------------------------------------------------

std::string_view ChecklistOverviewPanel::CheckNameValidity(const Checklist& checklist, const std::string& name,
                                                           bool isUnique) {
  // The order of the tests decides which message is shown when several apply. The views returned
  // point to constants, so they stay valid after the call.
  if (name.empty()) return ERROR_MESSAGE_NAME_EMPTY;
  // A taken name still passes if it is the one the checklist started with. With the InitialName
  // "Pump A", the name "pump a" is accepted although isUnique is false.
  if (!isUnique && !EqualIgnoringCase(name, checklist.InitialName)) return ERROR_MESSAGE_NAME_NOT_UNIQUE;
  // Applies even to a name that is unique or equal to InitialName.
  if (EqualIgnoringCase(name, checklist.TemplateName)) return ERROR_MESSAGE_NAME_SAME_AS_TEMPLATE;
  return {};
}

void ChecklistOverviewPanel::SetNewNameRequired(bool isRequired) {
  newNameRequired_ = isRequired;
  // Exactly one of the two groups is active, so the rest of the page can't be reached while a name
  // is required.
  forceNewNameGroup_->SetActive(isRequired);
  contentGroup_->SetActive(!isRequired);
}

Routine ChecklistOverviewPanel::SelectInputFieldAfterFrame() {
  co_await EndOfFrame();
  // Goes through the field's own click handling, with default event data in place of a real click.
  forceNewNameInputField_->OnPointerClick({});
}

void ChecklistOverviewPanel::OnForceNewNameAcceptButtonPressed() {
  forceNewNameInputField_->HideKeyboard();  // it would cover an error
  OnChecklistNameChangeApplied(forceNewNameInputField_->InputField()->Text());
}

void ChecklistOverviewPanel::OnChecklistNameChangeApplied(const std::string& name) {
  // The answer arrives through a callback, so the name is captured by value; the reference passed
  // in may no longer be valid by then.
  ChecklistsManager::Instance->CheckNewInstanceNameIsUnique(name, [this, name](bool isUnique) {
    if (const std::string_view error = CheckNameValidity(*checklist_, name, isUnique); error.empty()) {
      checklist_->SetName(name);
      // After an ordinary rename the prompt is already closed and this changes nothing.
      SetNewNameRequired(false);
    } else {
      ChecklistsManager::Instance->ShowError("Invalid Name", std::string(error));
    }
    // Done in both cases: after a refusal it replaces the rejected text with the name the
    // checklist still has.
    checklistNameEditGroup_->SetText(checklist_->Name);
  });
}

}  // namespace brindlow
