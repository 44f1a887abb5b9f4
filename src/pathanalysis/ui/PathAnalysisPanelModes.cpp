// The panel's part in the motion analysis and the animations.
#include "engine/core/SceneObject.h"
#include "pathanalysis/analysis/ComponentManipulationAnalysisManager.h"
#include "pathanalysis/analysis/PathAnalysisCMAModeInterface.h"
#include "pathanalysis/animation/PathAnalysisOrthogAnimControlInterface.h"
#include "pathanalysis/animation/PathAnalysisOrthogAnimModeInterface.h"
#include "pathanalysis/setup/GrabModeDropdown.h"
#include "pathanalysis/ui/PathAnalysisPanel.h"

namespace brindlow {

// Needs the toggle to be set in the scene with a GrabModeDropdown on it, since neither is checked
// here.
void PathAnalysisPanel::InitialiseModes() {
  grabModeToggle_->Get<GrabModeDropdown>()->Initialise();
}

PathAnalysisCMAModeInterface* PathAnalysisPanel::CMAPage() const {
  return cmaPage_->Get<PathAnalysisCMAModeInterface>();
}

void PathAnalysisPanel::OnEnterComponentManipulationAnalysisModeButtonPressed() {
  ComponentManipulationAnalysisManager::Instance->EnterCMAMode();
}

void PathAnalysisPanel::OnEnterOrthogonalAnimationModeButtonPressed() {
  OrthogonalAnimationManager::Instance->EnterOrthogonalAnimationMode();
}

// The page returns to its initial view before the state changes, so it is already reset when the
// panel turns to it.
void PathAnalysisPanel::EnterCMAOverrideMode() {
  CMAPage()->DisplayInitialView();
  DisplayCMAInterface();
}

// Keeps the same order as EnterCMAOverrideMode: first the initial view, then the state.
void PathAnalysisPanel::EnterOrthogonalAnimationMode() {
  orthogAnimSetupPage_->Get<PathAnalysisOrthogAnimModeInterface>()->DisplayInitialView();
  DisplayOrthogonalAnimationInterface();
}

// A recording that is running or under review keeps its page, because the user could not return to it.
void PathAnalysisPanel::LeaveModePage() {
  // From CMASetUp this goes to SelectMode; from RecordingInProgress nothing changes, even though
  // the mode itself has been left.
  if (currentInterfaceState_ != InterfaceState::RecordingInProgress &&
      currentInterfaceState_ != InterfaceState::RecordingCompleted)
    DisplayModeSelection();
}

void PathAnalysisPanel::BackFromModePage() {
  // The mode page decides what Back means, as it may have steps of its own. The else branch takes
  // any other state for the animation set-up, so call this in the two set-up states only.
  if (currentInterfaceState_ == InterfaceState::CMASetUp)
    CMAPage()->PageBackRequested();
  else
    orthogAnimSetupPage_->Get<PathAnalysisOrthogAnimModeInterface>()->PageBackPressed();
}

bool PathAnalysisPanel::HasAnimations() const {
  const OrthogonalAnimationManager* animations = OrthogonalAnimationManager::Instance;
  // The manager is tested first, so a missing instance counts as having no animations.
  return animations && !animations->ActiveOrthogonalAnimations().empty();
}

void PathAnalysisPanel::DisplayOrthogonalControlsInterface() {
  // The page is made active before its component is used, and Initialise comes before
  // DisplayAnimations. The interface state is not touched, so the page underneath stays the
  // current one.
  orthogAnimControlsPage_->SetActive(true);
  auto& page = *orthogAnimControlsPage_->Get<PathAnalysisOrthogAnimControlInterface>();
  page.Initialise();
  page.DisplayAnimations();
}

void PathAnalysisPanel::CloseOrthogonalControlsInterface() {
  // A second close stops here, so the manager's component is cleared only when the controls were
  // really open.
  if (!orthogAnimControlsPage_ || !orthogAnimControlsPage_->IsActive()) return;
  if (OrthogonalAnimationManager::Instance) OrthogonalAnimationManager::Instance->ClearComponent();
  orthogAnimControlsPage_->SetActive(false);
}

void PathAnalysisPanel::SetGrabModeToggleVisibility(bool isVisible) {
  // A toggle that is not set is passed over, unlike in InitialiseModes.
  if (grabModeToggle_) grabModeToggle_->SetActive(isVisible);
}

}  // namespace brindlow
