/*
 * Connects a figure's panel with its PoseController: dropdown choices go to ChangePose, and poses
 * set by the controller come back through EnsureCorrectDropdownItem. Visibility has two separate
 * switches, poseableUI_ for the presenter's role and the whole owner for the guide and author
 * modes, so neither undoes the other.
 */
#include "layout/editing/poses/PoseableUIManager.h"

#include "engine/data/Fields.h"
#include "engine/ui/Dropdown.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layout/editing/poses/PoseController.h"
#include "shell/ExperienceState.h"
#include "shell/SessionState.h"

namespace brindlow {

COMPONENT(PoseableUIManager, FIELD(posesDropdown_).Required(), FIELD(poseableUI_).Required(),
          FIELD(maximizedPoseableUI_).Required(), FIELD(minimizedPoseableUI_).Required(),
          METHOD(OnPoseDropdownValueChanged), METHOD(SetUIVisibilityState), METHOD(DeletePoseableModel))

void PoseableUIManager::Initialise(PoseController& poseController) {
  poseController_ = &poseController;
  // The events tell of later changes, so the present state is applied directly, here and for the
  // guide at the end.
  HostChanged(!SessionState::Instance().IsFollower());
  SessionState::Instance().PresenterChanged.Add(this, &PoseableUIManager::HostChanged);
  ExperienceState& experience = ExperienceState::Instance();
  experience.IsGuideRunningChanged.Add(this, &PoseableUIManager::OnGuidesModeChange);
  experience.IsAuthorModeChanged.Add(this, &PoseableUIManager::OnGuidesModeChange);
  OnGuidesModeChange(experience.IsAuthorMode());
}

// Serves two events whose arguments mean different things, so it ignores the argument and reads
// both states again.
void PoseableUIManager::OnGuidesModeChange(bool) {
  const ExperienceState& experience = ExperienceState::Instance();
  Owner().SetActive(!experience.IsGuideRunning() || experience.IsAuthorMode());
}

void PoseableUIManager::EnsureCorrectDropdownItem(int index) {
  posesDropdown_->SetValueQuietly(index);
}

void PoseableUIManager::OnPoseDropdownValueChanged(int poseIndex) {
  // Choices made before Initialise has set the controller are ignored.
  if (poseController_) poseController_->ChangePose(poseIndex);
}

void PoseableUIManager::SetUIVisibilityState(bool maximize) {
  maximizedPoseableUI_->SetActive(maximize);
  minimizedPoseableUI_->SetActive(!maximize);
}

void PoseableUIManager::DeletePoseableModel() {
  LayoutBehaviour::Instance->DeleteComponentByInstance(poseController_->ComponentInstance(), true, false);
}

}  // namespace brindlow
