/*
 * Keeps three pages, the status toggles and the step buttons on one current step of a checklist.
 * SetCurrentStep is the single way to change that step, both for DisplayChecklist and for a newly
 * added step. User changes go to the step or the manager first, and the display follows when
 * StepEdited or StepAdded comes back to the handlers registered in Initialise. While a switch is
 * under way currentStep_ is null, which keeps those handlers from acting on a half-changed panel.
 */
#include "review/checklists/panel/ChecklistStepPanel.h"

#include "engine/data/Fields.h"
#include "review/checklists/ChecklistsManager.h"
#include "review/checklists/panel/ChecklistStepPanelComments.h"
#include "web/PreferenceManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(ChecklistStepPanel, FIELD(stepDetailsPanel_).Required(), FIELD(stepCommentsPanel_).Required(),
          FIELD(stepPartsPanel_).Required(), FIELD(stepBackButton_).Required(), FIELD(stepForwardButton_).Required(),
          FIELD(addNextStepButton_).Required(), FIELD(currentStepText_).Required(), FIELD(statusToggleRed_).Required(),
          FIELD(statusToggleOrange_).Required(), FIELD(statusToggleGreen_).Required(),
          FIELD(statusToggleUndefined_).Required(), FIELD(statusToggleGroup_).Required(),
          FIELD(statusBlockingPanel_).Required(), FIELD(statusBlockingText_).Required(),
          FIELD(dictationButtonStepDescription_).Required(), FIELD(dictationButtonTextComment_).Required(),
          METHOD(ToggleRedValueChanged), METHOD(ToggleOrangeValueChanged), METHOD(ToggleGreenValueChanged),
          METHOD(ToggleUndefinedValueChanged), METHOD(StepBackButtonPressed), METHOD(StepForwardButtonPressed),
          METHOD(OnAddPreviousStepButtonPressed), METHOD(OnAddNextStepButtonPressed),
          METHOD(OnStepDetailsPanelButtonPressed), METHOD(OnStepCommentsPanelButtonPressed),
          METHOD(OnStepPartsPanelButtonPressed))

static ChecklistsManager& Manager() {
  return *ChecklistsManager::Instance;
}

void ChecklistStepPanel::Initialise() {
  Manager().StepEdited.Add(this, &ChecklistStepPanel::OnStepEdited);
  Manager().StepAdded.Add(this, &ChecklistStepPanel::OnChecklistStepAdded);
  // The preference is read only here, so a later change to it doesn't reach the buttons until
  // Initialise runs again.
  for (SceneObject* button : {dictationButtonStepDescription_, dictationButtonTextComment_})
    button->SetActive(PreferenceManager::Instance().EnableTextDictation());
}

void ChecklistStepPanel::ResetInterface() {
  SetStepInterfaceMode(StepInterfaceMode::Details);
  stepCommentsPanel_->ResetInterface();
}

std::array<ChecklistStepPanelPage*, 3> ChecklistStepPanel::Pages() const {
  // The order must match the values of StepInterfaceMode, because SetStepInterfaceMode uses the
  // mode as an index into this array.
  return {stepDetailsPanel_.Get(), stepCommentsPanel_.Get(), stepPartsPanel_.Get()};
}

void ChecklistStepPanel::SetStepInterfaceMode(StepInterfaceMode mode) {
  const ChecklistStepPanelPage* shown = Pages()[static_cast<size_t>(mode)];
  for (ChecklistStepPanelPage* page : Pages()) page->SetActive(page == shown);
}

// Showing a step ------------------------------------------------------------------------------------------

void ChecklistStepPanel::DisplayChecklist(std::shared_ptr<Checklist> checklist, int index) {
  checklist_ = std::move(checklist);
  SetCurrentStep(index);
}

void ChecklistStepPanel::SetCurrentStep(int index) {
  // An index out of range leaves the present step on display. With 3 steps, 0 to 2 are accepted;
  // with no steps, nothing is.
  if (index < 0 || index >= checklist_->StepCount()) return;
  currentStep_ = nullptr;  // the tabs may report edits before all of them have the new step
  // Meanwhile OnStepEdited finds no match for the reported step, and OnStatusToggled ignores
  // toggles.
  for (ChecklistStepPanelPage* page : Pages()) page->SetStep(checklist_->Steps[index]);
  // Has to be set before the calls below, which all read it.
  currentStep_ = checklist_->Steps[index];
  currentStepText_->SetText(currentStep_->GetStepNumberText());
  SetTogglesFromStepStatus();
  SetStepChangeButtonInteractableStates();
  EvaluateStatusBlockingPanel();
  // Comes last, so that listeners find the panel already showing the new step.
  Manager().NotifyCurrentStepChanged(currentStep_);
}

void ChecklistStepPanel::SetStepChangeButtonInteractableStates() {
  const int index = currentStep_->StepIndex();
  const bool isLast = index == checklist_->StepCount() - 1;
  // On the last step an author gets the add button in place of the forward button. With 3 steps
  // that is index 2; someone who can't author still sees the forward button there, but disabled.
  const bool offersNewStep = isLast && Manager().CanAuthor();
  stepBackButton_->SetInteractable(Manager().IsHost() && index > 0);
  stepForwardButton_->SetInteractable(Manager().IsHost() && !isLast);
  stepForwardButton_->Owner().SetActive(!offersNewStep);
  addNextStepButton_->Owner().SetActive(offersNewStep);
}

void ChecklistStepPanel::OnStepEdited(Checklist::Step step) {
  // Edits to other steps need no work here, since SetCurrentStep reads a step's state afresh when
  // it is shown.
  if (step != currentStep_) return;
  SetTogglesFromStepStatus();
  EvaluateStatusBlockingPanel();
  for (ChecklistStepPanelPage* page : Pages()) page->UpdateInterfaceForStep();
}

void ChecklistStepPanel::AddStep(int index) {
  // Doesn't move to the new step itself; OnChecklistStepAdded does so once the manager reports it.
  Manager().AddNewStepAtIndex(Manager().GetDefaultAdhocStep(), index);
}

void ChecklistStepPanel::OnChecklistStepAdded(Checklist::Step step) {
  // A step added while another page is open, such as from the overview, doesn't change the step
  // shown here.
  if (Manager().InterfaceState() == ChecklistInterfaceState::StepDetails) SetCurrentStep(step->StepIndex());
}

// Its status ----------------------------------------------------------------------------------------------

void ChecklistStepPanel::SetTogglesFromStepStatus() {
  // Must be in the order of StepStatus, as the loop casts the position to a status: i = 2 stands
  // for Green, so the green toggle is third.
  const std::array toggles{statusToggleRed_, statusToggleOrange_, statusToggleGreen_, statusToggleUndefined_};
  const StepStatus status = currentStep_->StepStatus;
  // Needed while the toggles change one by one. From Red to Green, red goes off at i = 0 and green
  // comes on only at i = 2, so in between none is on.
  statusToggleGroup_->SetAllowsAllOff(true);
  for (size_t i = 0; i < toggles.size(); ++i) {
    // Set quietly, so that showing a status isn't taken for the user choosing one.
    toggles[i]->SetOnQuietly(static_cast<StepStatus>(i) == status);
    toggles[i]->SetInteractable(Manager().IsHost() && currentStep_->HasPinDefinition());
  }
  // From here on Red, Orange or Green must keep a toggle on; only Undefined may have all of them
  // off.
  statusToggleGroup_->SetAllowsAllOff(status == StepStatus::Undefined);
}

void ChecklistStepPanel::EvaluateStatusBlockingPanel() {
  // Uses the same pin condition that disables the toggles, so the panel explains why they don't
  // respond. Only a host is told to place a pin, as others couldn't change the status anyway.
  statusBlockingPanel_->SetActive(!currentStep_->HasPinDefinition());
  statusBlockingText_->SetText(Manager().IsHost() ? "Place a Pin to modify Status" : "No Pin has been placed");
}

void ChecklistStepPanel::OnStatusToggled(StepStatus status, bool isOn) {
  // Choosing another status also turns the old toggle off; testing isOn ignores that half, so only
  // the newly chosen status is written. The display is refreshed through StepEdited, not from
  // here.
  if (isOn && currentStep_ && Manager().IsHost()) currentStep_->SetStepStatus(status);
}

}  // namespace brindlow
