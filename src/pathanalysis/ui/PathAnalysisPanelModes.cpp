// The panel's part in the motion analysis and the animations.
#include "engine/core/SceneObject.h"
#include "pathanalysis/ui/PathAnalysisPanel.h"

namespace brindlow {

void PathAnalysisPanel::InitialiseModes() {
  // TODO(pathanalysis): prepare the grab dropdown and restore the previous grab mode.
}

PathAnalysisCMAModeInterface* PathAnalysisPanel::CMAPage() const {
  return nullptr;  // TODO(pathanalysis): the component of cmaPage_
}

void PathAnalysisPanel::OnEnterComponentManipulationAnalysisModeButtonPressed() {
  // TODO(pathanalysis): EnterCMAMode.
}

void PathAnalysisPanel::OnEnterOrthogonalAnimationModeButtonPressed() {
  // TODO(pathanalysis): EnterOrthogonalAnimationMode of the manager.
}

void PathAnalysisPanel::EnterCMAOverrideMode() {
  // TODO(pathanalysis): the page's DisplayInitialView.
  DisplayCMAInterface();
}

void PathAnalysisPanel::EnterOrthogonalAnimationMode() {
  // TODO(pathanalysis): the set-up page's initial view.
  DisplayOrthogonalAnimationInterface();
}

// A recording that runs or awaits its review keeps its page: there would be no way back to it.
void PathAnalysisPanel::LeaveModePage() {
  if (currentInterfaceState_ != InterfaceState::RecordingInProgress &&
      currentInterfaceState_ != InterfaceState::RecordingCompleted)
    DisplayModeSelection();
}

void PathAnalysisPanel::BackFromModePage() {
  // TODO(pathanalysis): PageBackRequested of the analysis's page in CMASetUp, else PageBackPressed of the set-up page.
}

bool PathAnalysisPanel::HasAnimations() const {
  return false;  // TODO(pathanalysis): ActiveOrthogonalAnimations is not empty
}

void PathAnalysisPanel::DisplayOrthogonalControlsInterface() {
  // TODO(pathanalysis): show the controls page, Initialise it, DisplayAnimations.
}

void PathAnalysisPanel::CloseOrthogonalControlsInterface() {
  // TODO(pathanalysis): ClearComponent, then hide the controls page.
}

void PathAnalysisPanel::SetGrabModeToggleVisibility(bool isVisible) {
  if (grabModeToggle_) grabModeToggle_->SetActive(isVisible);
}

}  // namespace brindlow
