/*
 * Keeps the motion analysis page in step with the manager. Initialise subscribes to the manager's
 * events, and from then on a state change picks the sub-page, a change of the list updates the
 * rows, and a target's move updates the buttons for the start position. Each target has one row,
 * which is made when first needed and then moved between the lists of the picking and start
 * position sub-pages.
 */
#include "pathanalysis/analysis/PathAnalysisCMAModeInterface.h"

#include "engine/data/Fields.h"
#include "pathanalysis/analysis/AnalysisTargetComponent.h"
#include "pathanalysis/analysis/PathAnalysisTargetDetailsRow.h"
#include "pathanalysis/setup/SetUpMode.h"
#include "ui/feedback/ButtonBehaviour.h"
#include "ui/menu/InteractionMenuToggle.h"

namespace brindlow {

using enum CMAState;

COMPONENT(PathAnalysisCMAModeInterface, FIELD(selectComponentPage_).Required(), FIELD(setStartPositionPage_).Required(),
          FIELD(readyToMoveToEndPage_).Required(), FIELD(manipulatingComponentPage_).Required(),
          FIELD(manipulationCompletePage_).Required(), FIELD(selectComponentToggle_).Required(),
          FIELD(confirmSelectionButton_).Required(), FIELD(resetPositionButton_).Required(),
          FIELD(confirmStartPositionButton_).Required(), FIELD(nothingSelectedPlaceholder_).Required(),
          FIELD(listContainer_).Required(), FIELD(selectionListContent_).Required(),
          FIELD(startPositionListContent_).Required(), FIELD(rowTemplate_).Required(),
          METHOD(OnSelectComponentToggleValueChanged), METHOD(OnExitCMAModeButtonPressed),
          METHOD(OnConfirmComponentSelectionButtonPressed), METHOD(OnClearSelectedComponentButtonPressed),
          METHOD(OnResetSelectedComponentPositionButtonPressed), METHOD(OnConfirmComponentStartPositionButtonPressed),
          METHOD(OnEditStartPositionButtonPressed), METHOD(OnUsePathAnalysisModeButtonPressed),
          METHOD(OnRestartAttemptButtonPressed), METHOD(OnDoneButtonPressed))

void PathAnalysisCMAModeInterface::Initialise() {
  // manager_ also serves as the mark that this has run. The manager must have woken by then, since
  // it sets its Instance on waking.
  if (manager_) return;
  using Page = PathAnalysisCMAModeInterface;
  manager_ = ComponentManipulationAnalysisManager::Instance;
  manager_->CurrentCMAStateChanged.Add(this, &Page::OnCurrentCMAStateChanged);
  manager_->CurrentAnalysisTargetComponentsChanged.Add(this, &Page::OnCurrentAnalysisTargetComponentsChanged);
  manager_->CurrentAnalysisTargetComponentHasMoved.Add(this, &Page::OnCurrentAnalysisTargetComponentHasMoved);
  manager_->ValidAnalysisTargetComponentsStateChanged.Add(this, &Page::SetConfirmComponentSelectionAvailability);
  SetUpMode::JoinToolToggles(*selectComponentToggle_);
  // The manager reports validity only when it changes, and it starts from no targets, so the
  // button needs its first value here.
  SetConfirmComponentSelectionAvailability(false);
}

void PathAnalysisCMAModeInterface::OnDestroy() {
  SetUpMode::LeaveToolToggles(selectComponentToggle_);
}

void PathAnalysisCMAModeInterface::DisplayInitialView() {
  // Has to come first, since the toggle's handler uses manager_.
  Initialise();
  selectComponentToggle_->SetToggleState(true, false);
}

void PathAnalysisCMAModeInterface::SetInterfaceForCurrentState(CMAState state) {
  // At most one sub-page shows. NotInCMAMode and WaitingForPathAnalysisOptionsConfirmation match
  // none, so they hide all five.
  selectComponentPage_->SetActive(state == SelectComponent);
  setStartPositionPage_->SetActive(state == SetStartPosition);
  readyToMoveToEndPage_->SetActive(state == ReadyToMoveToEnd);
  manipulatingComponentPage_->SetActive(state == ManipulatingComponent);
  manipulationCompletePage_->SetActive(state == ManipulationSuccessfullyComplete);

  const Targets& targets = manager_->CurrentAnalysisTargets();
  if (state == SelectComponent) {
    selectComponentToggle_->SetToggleState(true, false);
    SetAnalysisTargetViewEntries(targets, *selectionListContent_);
  } else if (state == SetStartPosition) {
    // Later moves refresh these buttons, but on arrival here no move need have been reported yet.
    UpdateButtonsAvailability();
    selectComponentToggle_->SetToggleState(false, false);
    SetAnalysisTargetViewEntries(targets, *startPositionListContent_);
  } else {
    for (AnalysisTargetComponent* target : targets)
      if (target) target->SetCMAState(state);
  }
}

void PathAnalysisCMAModeInterface::SetAnalysisTargetViewEntries(const Targets& targets, engine::SceneObject& content) {
  for (AnalysisTargetComponent* target : targets) {
    // A destroyed target can stay listed until the manager next announces its targets.
    if (!target) continue;
    if (!target->LinkedDisplayRow()) {
      auto* row = rowTemplate_->Make(&content)->Get<PathAnalysisTargetDetailsRow>();
      row->SetLinkedContent(target);
      target->SetLinkedDisplayRowEntry(row);
    }
    target->LinkedDisplayRow()->Owner().SetParent(&content, engine::KeepPose::Local);
    // Taken from the manager because a change of the list, which carries no state, also leads
    // here.
    target->SetCMAState(manager_->CurrentCMAState());
  }
}

void PathAnalysisCMAModeInterface::OnCurrentAnalysisTargetComponentsChanged(const Targets& targets) {
  if (!listContainer_) return;  // the layout is being closed
  nothingSelectedPlaceholder_->SetActive(targets.empty());
  listContainer_->SetActive(!targets.empty());
  // A dropped target's row is destroyed with it, so only the rows of the remaining ones need
  // placing.
  SetAnalysisTargetViewEntries(targets, *selectionListContent_);
}

// Every target must have left its place before the start can be confirmed.
void PathAnalysisCMAModeInterface::UpdateButtonsAvailability() {
  // With one of two targets moved, not all are at their ends, so reset is offered, but one still
  // is, so the start can't be confirmed.
  resetPositionButton_->SetInteractable(!manager_->AllTargetsAtEndPositionAndRotation());
  confirmStartPositionButton_->SetInteractable(!manager_->AnyTargetsAtEndPositionAndRotation());
}

void PathAnalysisCMAModeInterface::SetConfirmComponentSelectionAvailability(bool isAvailable) {
  // The manager drops its targets when it is destroyed, which can raise this event after the
  // button is gone.
  if (confirmSelectionButton_) confirmSelectionButton_->SetInteractable(isAvailable);
}

}  // namespace brindlow
