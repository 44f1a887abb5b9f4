/*
 * Declares the page that steps through one checklist and shows the step at hand in three tabs. The
 * public handlers are thin: each turns a press or toggle into a status, a step index or a tab mode
 * and passes it to a shared method. The step buttons reckon from currentStep_, so a step has to be
 * set before they are pressed.
 */
#pragma once

#include <array>

#include "engine/ui/Button.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiText.h"
#include "review/checklists/Checklist.h"

namespace brindlow {

class ChecklistStepPanelComments;
class ChecklistStepPanelPage;

// The page of one step: previous and next, its status, and three tabs. Everybody may change the tab; the rest is the
// presenter's.
class ChecklistStepPanel : public engine::Component {
  RECORD(ChecklistStepPanel);

 public:
  // The order matters: the values serve as positions in Pages(), so Details is 0, Comments 1 and
  // Parts 2.
  enum class StepInterfaceMode { Details, Comments, Parts };

  void Initialise();
  void ResetInterface();
  void DisplayChecklist(std::shared_ptr<Checklist> checklist, int index);
  void SetStepInterfaceMode(StepInterfaceMode mode);
  const Checklist::Step& CurrentStep() const { return currentStep_; }

  // isOn is handed on with the status, so that OnStatusToggled can tell a toggle that went on from
  // one that went off.
  void ToggleRedValueChanged(bool isOn) { OnStatusToggled(StepStatus::Red, isOn); }
  void ToggleOrangeValueChanged(bool isOn) { OnStatusToggled(StepStatus::Orange, isOn); }
  void ToggleGreenValueChanged(bool isOn) { OnStatusToggled(StepStatus::Green, isOn); }
  void ToggleUndefinedValueChanged(bool isOn) { OnStatusToggled(StepStatus::Undefined, isOn); }
  // Neither handler checks the range: from step 4, back asks for 3 and forward for 5.
  void StepBackButtonPressed() { SetCurrentStep(currentStep_->StepIndex() - 1); }
  void StepForwardButtonPressed() { SetCurrentStep(currentStep_->StepIndex() + 1); }
  // Adding before takes the index of the current step itself: at step 3, previous adds at 3 and
  // next at 4.
  void OnAddPreviousStepButtonPressed() { AddStep(currentStep_->StepIndex()); }
  void OnAddNextStepButtonPressed() { AddStep(currentStep_->StepIndex() + 1); }
  void OnStepDetailsPanelButtonPressed() { SetStepInterfaceMode(StepInterfaceMode::Details); }
  void OnStepCommentsPanelButtonPressed() { SetStepInterfaceMode(StepInterfaceMode::Comments); }
  void OnStepPartsPanelButtonPressed() { SetStepInterfaceMode(StepInterfaceMode::Parts); }

 private:
  std::array<ChecklistStepPanelPage*, 3> Pages() const;  // by StepInterfaceMode
  void SetCurrentStep(int index);
  void AddStep(int index);
  void SetStepChangeButtonInteractableStates();
  void SetTogglesFromStepStatus();
  void EvaluateStatusBlockingPanel();
  void OnStatusToggled(StepStatus status, bool isOn);
  void OnStepEdited(Checklist::Step step);
  void OnChecklistStepAdded(Checklist::Step step);

  engine::Ref<ChecklistStepPanelPage> stepDetailsPanel_, stepPartsPanel_;
  engine::Ref<ChecklistStepPanelComments> stepCommentsPanel_;
  engine::Ref<engine::Button> stepBackButton_, stepForwardButton_, addNextStepButton_;
  engine::Ref<engine::UiText> currentStepText_, statusBlockingText_;
  engine::Ref<engine::Toggle> statusToggleRed_, statusToggleOrange_, statusToggleGreen_, statusToggleUndefined_;
  engine::Ref<engine::ToggleGroup> statusToggleGroup_;
  engine::Ref<engine::SceneObject> statusBlockingPanel_;
  engine::Ref<engine::SceneObject> dictationButtonStepDescription_, dictationButtonTextComment_;  // without an action

  std::shared_ptr<Checklist> checklist_;
  // A shared pointer, so the step stays alive while it is on show here.
  Checklist::Step currentStep_;
};

}  // namespace brindlow
