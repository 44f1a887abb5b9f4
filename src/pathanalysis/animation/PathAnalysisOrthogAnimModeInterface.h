/*
 * Connects the animation set-up page to the manager that runs the set-up. Each handler defined
 * inline passes a press or a toggle's value straight on to manager_ and touches no page object
 * itself, so a change of step starts as a state set on the manager. The private callbacks take a
 * state or a component as argument and are the way back, from the set-up to what the page shows.
 * Whoever adds a step has to deal with both directions: a handler that asks for it and a sub-page
 * that belongs to it.
 */
#pragma once

#include <string>

#include "pathanalysis/animation/OrthogonalAnimationDisplayManager.h"

namespace engine {
// Forward declarations are enough here, since the header names these types only inside Ref
// members.
class InputField;
class Toggle;
}  // namespace engine

namespace brindlow {

class ButtonBehaviour;
class InteractionMenuToggle;

// The page of the path analysis panel on which animations are set up, with a sub-page for each step.
class PathAnalysisOrthogAnimModeInterface : public OrthogonalAnimationDisplayManager {
  RECORD(PathAnalysisOrthogAnimModeInterface);

 public:
  void Initialise();  // once; from then on it follows the set-up, shown or not
  void DisplayInitialView();
  void PageBackPressed();

  void OnSelectComponentModeButtonPressed() { manager_->SetCurrentState(OrthogAnimState::SelectComponent); }
  void OnEditButtonPressed() { manager_->SetCurrentState(OrthogAnimState::Edit); }
  // The toggle's value goes through unchanged: on allows layout parts to be selected, off stops
  // it.
  void OnSelectComponentToggleValueChanged(bool isOn) { manager_->SetLayoutPartSelectEnabled(isOn); }
  void OnClearSelectedComponentButtonPressed() { manager_->ClearSelectedComponent(); }
  void OnResetStartPositionButtonPressed() { manager_->ResetComponentPositionStartMode(); }
  void OnConfirmComponentStartPosition() { manager_->ConfirmOrthogonalAnimationStartPosition(); }
  void OnConfirmEndPositionButtonPressed() { manager_->ConfirmOrthogonalAnimationEndPosition(); }
  void OnResetEndPositionButtonPressed() { manager_->ResetComponentPositionEndMode(); }
  void OnSpeedValueChanged(const std::string& valueString);  // empty, 0 or less: the speed stays
  void OnStartOnPathStartValueToggled(bool startOnPath) { manager_->SetComponentToStartOnPathStart(startOnPath); }
  void OnConfirmSettingsButtonPressed() { manager_->CompleteAnimationSetup(); }
  void OnRecordPathButtonPressed();
  void OnExitOrthogModeButtonPressed();

 protected:
  void OnDestroy() override;

 private:
  void OnCurrentOrthogonalAnimationStageChanged(OrthogAnimState state);
  void ShowSubPageOf(OrthogAnimState state);
  void OnCurrentAnalysisTargetComponentsChanged(OrthogonalAnimationComponent* component, bool isExistingComponent);
  void SetConfirmComponentSelectionAvailability(bool validComponent);
  void UpdateUIOnPositionMoved(OrthogonalAnimationComponent* component);
  void SetEndButtonsInteractable(bool areInteractable);
  // Has nothing to say which animation went, so it relies on DisplayAnimations to show the current
  // list.
  void UpdateAnimationsOnDelete() { DisplayAnimations(); }
  void DisplayAnimations();
  void ResetSettingsPage();

  // Set in the scene.
  engine::Ref<engine::SceneObject> selectModePage_, selectComponentPage_, setStartPositionPage_, setEndPositionPage_,
      otherSettingsPage_, editListPage_, endOfSetupPage_;
  engine::Ref<engine::SceneObject> selectComponentRowContainer_, setStartPositionRowContainer_,
      setEndPositionRowContainer_;
  engine::Ref<engine::SceneObject> editHintText_, backButton_;
  engine::Ref<InteractionMenuToggle> selectComponentToggle_;
  engine::Ref<ButtonBehaviour> resetStartPositionButton_, confirmEndPositionButton_, resetEndPositionButton_;
  engine::Ref<engine::InputField> speedInputField_;
  engine::Ref<engine::Toggle> startOnPathToggle_;

  std::string previousInputFieldValue_;  // the last text that was accepted
};

}  // namespace brindlow
