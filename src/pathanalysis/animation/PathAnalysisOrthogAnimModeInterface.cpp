/*
 * Walks the user through setting up an animation, with one sub-page for each step. The manager
 * owns the state: a button calls the manager, and its state event returns to
 * OnCurrentOrthogonalAnimationStageChanged, which shows the matching page and prepares its
 * controls. Move events from the manager enable or disable the position buttons. One label row for
 * the chosen component is moved from page to page.
 */
#include "pathanalysis/animation/PathAnalysisOrthogAnimModeInterface.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/data/Text.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Toggle.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "pathanalysis/PathAnalysisManager.h"
#include "pathanalysis/setup/SetUpMode.h"
#include "pathanalysis/ui/PathAnalysisPanel.h"
#include "ui/feedback/ButtonBehaviour.h"
#include "ui/menu/InteractionMenuToggle.h"
#include "ui/messages/ErrorPanelViewModel.h"
#include "ui/messages/QuestionDialogViewModel.h"

namespace brindlow {

using enum OrthogAnimState;

COMPONENT(PathAnalysisOrthogAnimModeInterface, BASE(OrthogonalAnimationDisplayManager),
          FIELD(selectModePage_).Required(), FIELD(selectComponentPage_).Required(),
          FIELD(setStartPositionPage_).Required(), FIELD(setEndPositionPage_).Required(),
          FIELD(otherSettingsPage_).Required(), FIELD(editListPage_).Required(), FIELD(endOfSetupPage_).Required(),
          FIELD(selectComponentRowContainer_).Required(), FIELD(setStartPositionRowContainer_).Required(),
          FIELD(setEndPositionRowContainer_).Required(), FIELD(editHintText_).Required(), FIELD(backButton_),
          FIELD(selectComponentToggle_).Required(), FIELD(resetStartPositionButton_).Required(),
          FIELD(confirmEndPositionButton_).Required(), FIELD(resetEndPositionButton_).Required(),
          FIELD(speedInputField_).Required(), FIELD(startOnPathToggle_).Required(), METHOD(PageBackPressed),
          METHOD(OnSelectComponentModeButtonPressed), METHOD(OnEditButtonPressed),
          METHOD(OnSelectComponentToggleValueChanged), METHOD(OnClearSelectedComponentButtonPressed),
          METHOD(OnResetStartPositionButtonPressed), METHOD(OnConfirmComponentStartPosition),
          METHOD(OnConfirmEndPositionButtonPressed), METHOD(OnResetEndPositionButtonPressed),
          METHOD(OnSpeedValueChanged), METHOD(OnStartOnPathStartValueToggled), METHOD(OnConfirmSettingsButtonPressed),
          METHOD(OnRecordPathButtonPressed), METHOD(OnExitOrthogModeButtonPressed))

namespace {

// Null while there is no PathAnalysisManager; ShowSubPageOf allows for that, while the dialogs and
// the exits count on a panel.
PathAnalysisPanel* Panel() {
  return PathAnalysisManager::Instance ? PathAnalysisManager::Instance->Panel() : nullptr;
}

}  // namespace

void PathAnalysisOrthogAnimModeInterface::Initialise() {
  // DisplayInitialView calls this on every showing, so the handlers must be added only the first
  // time.
  if (manager_) return;
  using Page = PathAnalysisOrthogAnimModeInterface;
  manager_ = OrthogonalAnimationManager::Instance;
  manager_->CurrentOrthogonalAnimationEditTargetChanged.Add(this, &Page::OnCurrentAnalysisTargetComponentsChanged);
  manager_->ValidOrthogonalAnimationTargetComponentStateChanged.Add(this,
                                                                    &Page::SetConfirmComponentSelectionAvailability);
  manager_->CurrentOrthogonalAnimationStateChanged.Add(this, &Page::OnCurrentOrthogonalAnimationStageChanged);
  manager_->CurrentComponentPositionMoved.Add(this, &Page::UpdateUIOnPositionMoved);
  manager_->ComponentDeleted.Add(this, &Page::UpdateAnimationsOnDelete);
  SetUpMode::JoinToolToggles(*selectComponentToggle_);
}

void PathAnalysisOrthogAnimModeInterface::OnDestroy() {
  // Counterpart of the join in Initialise.
  SetUpMode::LeaveToolToggles(selectComponentToggle_);
}

void PathAnalysisOrthogAnimModeInterface::DisplayInitialView() {
  Initialise();
  // The page itself appears through the manager's state event, so the handlers have to be in place
  // before this call.
  manager_->SetCurrentState(InitialSelection);
  ShowLabelRow(nullptr);
}

// Following the set-up --------------------------------------------------------------------------------

void PathAnalysisOrthogAnimModeInterface::ShowSubPageOf(OrthogAnimState state) {
  // Each page belongs to exactly one state, so at most one is active; NotInOrthogAnimMode matches
  // none and hides all seven.
  selectModePage_->SetActive(state == InitialSelection);
  selectComponentPage_->SetActive(state == SelectComponent);
  setStartPositionPage_->SetActive(state == SetStartPosition);
  setEndPositionPage_->SetActive(state == SelectEndPosition);
  otherSettingsPage_->SetActive(state == OtherSettings);
  endOfSetupPage_->SetActive(state == EndConfirmationMode);
  editListPage_->SetActive(state == Edit);
  // The button is optional in the scene, hence the check. PageBackPressed also answers in
  // SelectEndPosition and OtherSettings, where this button is hidden.
  if (backButton_) backButton_->SetActive(state == InitialSelection || state == SelectComponent || state == Edit);
  if (Panel()) Panel()->SetGrabModeToggleVisibility(state == SetStartPosition);
}

void PathAnalysisOrthogAnimModeInterface::OnCurrentOrthogonalAnimationStageChanged(OrthogAnimState state) {
  ShowSubPageOf(state);
  if (state == SelectComponent) {
    selectComponentToggle_->SetToggleState(true, false);
    PlaceLabelRow(*selectComponentRowContainer_);
  } else if (state == SetStartPosition) {
    selectComponentToggle_->SetToggleState(false, false);
    // Entering this state requires a current component with a linked one, as neither is checked
    // here.
    manager_->CurrentComponent()->LinkedComponent()->HideBoundingBox();
    PlaceLabelRow(*setStartPositionRowContainer_);
    // Off until UpdateUIOnPositionMoved reports a place other than the original one.
    resetStartPositionButton_->SetInteractable(false);
  } else if (state == SelectEndPosition) {
    PlaceLabelRow(*setEndPositionRowContainer_);
    // Confirm and reset wait for a move away from the start, so an end equal to the start is not
    // offered on arrival.
    SetEndButtonsInteractable(false);
  } else if (state == OtherSettings) {
    ResetSettingsPage();
  } else if (state == Edit) {
    DisplayAnimations();
  }
}

void PathAnalysisOrthogAnimModeInterface::OnCurrentAnalysisTargetComponentsChanged(
    OrthogonalAnimationComponent* component, bool isExistingComponent) {
  engine::Log::Info("Component Selected Successfully - Orthogonal Move");
  // The pick may have come from the edit list, whose rows have to make way for the single label.
  ClearAnimationRowList();
  ShowLabelRow(component);
  if (!isExistingComponent) return;
  // The component is already current when the question appears, so agreeing needs no action and
  // the first callback is empty. Refusing drops the set-up again. The second callback holds the
  // manager rather than this page and checks it, because the answer comes later.
  Panel()->QuestionDialog()->Show(
      "This component already has an animation setup. Setting up a new animation will erase the original. Would you "
      "like to proceed?",
      QuestionDialogViewModel::Buttons::YesNo, [] {},
      [manager = manager_] {
        if (manager) manager->ClearSelectedComponent();
      });
}

void PathAnalysisOrthogAnimModeInterface::SetConfirmComponentSelectionAvailability(bool validComponent) {
  // A valid pick moves straight on without a separate confirmation; an invalid one leaves the
  // state as it is.
  if (validComponent) manager_->SetCurrentState(SetStartPosition);
}

void PathAnalysisOrthogAnimModeInterface::UpdateUIOnPositionMoved(OrthogonalAnimationComponent* component) {
  // The two steps measure against different places: the end against the chosen start, the start
  // against the component's original position. Dragging the end back onto the start therefore
  // disables confirm and reset again. Moves in other states change nothing here.
  if (manager_->OrthogonalAnimationState() == SelectEndPosition)
    SetEndButtonsInteractable(!component->IsCurrentPositionStartPosition());
  else if (manager_->OrthogonalAnimationState() == SetStartPosition)
    resetStartPositionButton_->SetInteractable(!component->IsCurrentPositionOriginalPosition());
}

void PathAnalysisOrthogAnimModeInterface::SetEndButtonsInteractable(bool areInteractable) {
  confirmEndPositionButton_->SetInteractable(areInteractable);
  resetEndPositionButton_->SetInteractable(areInteractable);
}

void PathAnalysisOrthogAnimModeInterface::DisplayAnimations() {
  // The hint is about the rows, so it is hidden when there are none to edit.
  editHintText_->SetActive(!manager_->ActiveOrthogonalAnimations().empty());
  ShowAnimationRowList(OrthogonalAnimationDisplayRowType::EditRow);
}

// Settings ----------------------------------------------------------------------------------------

void PathAnalysisOrthogAnimModeInterface::ResetSettingsPage() {
  // A quiet set does not reach the handler, which is why it is called by hand afterwards.
  startOnPathToggle_->SetOnQuietly(true);
  OnStartOnPathStartValueToggled(true);  // the edited animation may have it off while the toggle is on
  // Cleared together with the field, so that a first wrong entry falls back to empty and not to
  // the text of an earlier set-up.
  previousInputFieldValue_.clear();
  speedInputField_->SetTextQuietly("");
}

void PathAnalysisOrthogAnimModeInterface::OnSpeedValueChanged(const std::string& valueString) {
  if (manager_->OrthogonalAnimationState() != OtherSettings) return;  // the keyboard may still be open
  // Empty text is accepted but sets no speed: after 2 has been entered, clearing the field leaves
  // the component at 2.
  if (!valueString.empty()) {
    const std::optional<double> speed = engine::ParseUserNumber(valueString);
    if (!speed) {
      Panel()->ErrorPanel()->ShowError("Animation Setup Error", "Input Field Only Accepts Numbers");
      speedInputField_->EndEdit();
      // Puts back the last accepted text and returns before it is overwritten: after 1.5, an entry
      // of abc shows the error and the field reads 1.5 again. The speed stays at 1.5 too.
      return speedInputField_->SetTextQuietly(previousInputFieldValue_);
    }
    manager_->SetComponentSpeed(static_cast<float>(*speed));
  }
  previousInputFieldValue_ = valueString;
}

// Leaving -----------------------------------------------------------------------------------------

void PathAnalysisOrthogAnimModeInterface::PageBackPressed() {
  // SetStartPosition and EndConfirmationMode fall to the default, so going back does nothing
  // there.
  switch (manager_->OrthogonalAnimationState()) {
    case InitialSelection:
      return OnExitOrthogModeButtonPressed();
    case SelectComponent:
      // The picking toggle was switched on when this step began and has to go off with it, since
      // the InitialSelection branch does not touch it.
      selectComponentToggle_->SetToggleState(false, false);
      return manager_->BackToModeSelect();
    case SelectEndPosition:
      return manager_->BackToStartSelect();
    case OtherSettings:
      return manager_->BackToEndSelect();
    case Edit:
      // The rows are removed here because the state handler does not clear them on the way to
      // InitialSelection.
      ClearAnimationRowList();
      return manager_->BackToModeSelect();
    default:
      return;
  }
}

void PathAnalysisOrthogAnimModeInterface::OnRecordPathButtonPressed() {
  // Leaving the mode drops only an unfinished set-up, so the finished animations are still there
  // for the recording.
  manager_->ExitOrthogonalAnimationMode();
  Panel()->DisplayStartRecordingInterface();
}

void PathAnalysisOrthogAnimModeInterface::OnExitOrthogModeButtonPressed() {
  // Same way out as for recording, but the panel returns to its mode selection. Going back from
  // the first page ends here as well.
  manager_->ExitOrthogonalAnimationMode();
  Panel()->SetInterfaceState(InterfaceState::SelectMode);
}

}  // namespace brindlow
