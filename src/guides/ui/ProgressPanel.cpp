/*
 * Puts a question about the current step to the user and turns the answer into a move of the
 * StepTracker. ShowPanel records which question is up, because the two buttons swap meaning with
 * it: Yes restarts a failed step, but leaves an incomplete one.
 */
#include "guides/ui/ProgressPanel.h"

#include "engine/data/Fields.h"
#include "engine/ui/UiText.h"
#include "guides/model/GuidesManager.h"
#include "guides/model/ProgressTracker.h"
#include "guides/model/StepTracker.h"
#include "guides/ui/GuidesUI.h"

using namespace engine;

namespace brindlow {

COMPONENT(ProgressPanel, FIELD(panelObject_).Required(), FIELD(message_).Required(), METHOD(YesClicked),
          METHOD(NoClicked))

namespace {

// Leaves the step in the direction of the last change.
void LeaveStep(void (StepTracker::*goForward)()) {
  // The step is marked complete before the tracker is told to move, in either direction.
  GuidesManager::Instance->ProgressTracker().SetStepComplete(true);
  StepTracker& steps = *StepTracker::Instance;
  // The argument matters only on the way forward. If the user was going back, SkipFailedStep and
  // NextStep alike give way to PreviousStep.
  if (steps.Direction() == StepChangeType::Forward)
    (steps.*goForward)();
  else
    steps.PreviousStep();
}

}  // namespace

void ProgressPanel::OnWake() {
  Instance = this;
  SetPanelActiveState(false);
}

void ProgressPanel::OnStart() {
  // Monitoring the steps is what brings the UnloadAStep call that hides the question.
  StepTracker::Instance->StartMonitoring(this);
}

void ProgressPanel::ShowPanel(MessageType message) {
  errorMessage_ = message;
  message_->SetText(message == MessageType::Failed ? STEP_FAILED_TEXT : STEP_INCOMPLETE_TEXT);
  GuidesUI::Instance->PlacePopUp(*panelObject_, [this] { SetPanelActiveState(false); });
  SetPanelActiveState(true);
}

void ProgressPanel::SetPanelActiveState(bool isActive) {
  panelObject_->SetActive(isActive);
}

void ProgressPanel::YesClicked() {
  if (errorMessage_ == MessageType::Failed)
    RestartStepOnPrompt(true);
  else
    ContinueStepOnPrompt(true);
}

void ProgressPanel::NoClicked() {
  if (errorMessage_ == MessageType::Failed)
    ContinueStepOnPrompt(true);
  else
    RestartStepOnPrompt(true);
}

void ProgressPanel::ContinueStepOnPrompt(bool yes) {
  SetPanelActiveState(false);
  if (yes) LeaveStep(&StepTracker::SkipFailedStep);
}

void ProgressPanel::RestartStepOnPrompt(bool yes) {
  SetPanelActiveState(false);
  if (yes)
    StepTracker::Instance->GoToStep(StepTracker::Instance->CurrentStep());
  else
    LeaveStep(&StepTracker::NextStep);
}

}  // namespace brindlow
