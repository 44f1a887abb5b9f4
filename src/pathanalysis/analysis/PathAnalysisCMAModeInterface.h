/*
 * Forwards the buttons of the motion analysis page to the manager and shows what the manager
 * reports back. The button handlers change nothing on the page themselves: they call the manager,
 * whose events then update sub-pages, rows and buttons. They use manager_ without a test, so
 * Initialise must have run before a button is pressed.
 */
#pragma once

#include <memory>

#include "engine/scene/Template.h"
#include "pathanalysis/analysis/ComponentManipulationAnalysisManager.h"

namespace brindlow {

class ButtonBehaviour;
class InteractionMenuToggle;

// The page of the path analysis panel that leads through a motion analysis, with a sub-page for each of its states.
class PathAnalysisCMAModeInterface : public engine::Component {
  RECORD(PathAnalysisCMAModeInterface);

 public:
  void Initialise();  // once; from then on it follows the analysis, shown or not
  // May be the first call, as it runs Initialise itself.
  void DisplayInitialView();
  void PageBackRequested() {}  // the page has no step back

  void OnSelectComponentToggleValueChanged(bool isOn) { manager_->SetLayoutPartSelectEnabled(isOn); }
  void OnExitCMAModeButtonPressed() { manager_->ExitCMAMode(); }
  void OnConfirmComponentSelectionButtonPressed() { manager_->SetCurrentState(CMAState::SetStartPosition); }
  void OnClearSelectedComponentButtonPressed() { manager_->ClearCurrentAnalysisTargets(); }
  // Leaves the state as it is, so the user stays on the same sub-page and can move the targets
  // again.
  void OnResetSelectedComponentPositionButtonPressed() { manager_->ResetAnalysisTargetsPositions(); }
  void OnConfirmComponentStartPositionButtonPressed() { manager_->ConfirmAnalysisTargetsStartPositions(); }
  void OnEditStartPositionButtonPressed() { manager_->ReturnToEditStartPositionMode(); }
  void OnUsePathAnalysisModeButtonPressed() { manager_->UsePathAnalysisRequested(); }
  void OnRestartAttemptButtonPressed() { manager_->RestartCurrentAttempt(); }
  // Gives up the targets, not just the attempt, so a further analysis begins with picking.
  void OnDoneButtonPressed() { manager_->ClearCurrentAnalysisTargets(); }

 protected:
  void OnDestroy() override;

 private:
  using Targets = ComponentManipulationAnalysisManager::Targets;

  void OnCurrentCMAStateChanged(CMAState state) { SetInterfaceForCurrentState(state); }
  void SetInterfaceForCurrentState(CMAState state);
  void SetAnalysisTargetViewEntries(const Targets& targets, engine::SceneObject& content);
  void OnCurrentAnalysisTargetComponentsChanged(const Targets& targets);
  // Which target moved doesn't matter, as the buttons depend on all of them together.
  void OnCurrentAnalysisTargetComponentHasMoved(AnalysisTargetComponent*) { UpdateButtonsAvailability(); }
  void UpdateButtonsAvailability();
  void SetConfirmComponentSelectionAvailability(bool isAvailable);

  // Set in the scene.
  engine::Ref<engine::SceneObject> selectComponentPage_, setStartPositionPage_, readyToMoveToEndPage_,
      manipulatingComponentPage_, manipulationCompletePage_;
  engine::Ref<InteractionMenuToggle> selectComponentToggle_;
  engine::Ref<ButtonBehaviour> confirmSelectionButton_, resetPositionButton_, confirmStartPositionButton_;
  engine::Ref<engine::SceneObject> nothingSelectedPlaceholder_, listContainer_, selectionListContent_,
      startPositionListContent_;
  std::shared_ptr<engine::Template> rowTemplate_;

  // Null until Initialise, which returns early once this is set.
  engine::Ref<ComponentManipulationAnalysisManager> manager_;
};

}  // namespace brindlow
