/*
 * Applies a pose index to a figure. SetPose brings the animator, the component's record and the
 * dropdown into line, and ChangePose also tells the layout action listener. Since a pose changes
 * the figure's extent, a routine waits for the animator to rest, then measures again and rebuilds
 * the bounding box.
 */
#include "layout/editing/poses/PoseController.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Animator.h"
#include "engine/render/Renderable.h"
#include "layout/editing/poses/PoseableUIManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/LayoutActions.h"
#include "layoutmodel/package/LayoutComponent.h"
#include "model/builder/NodeBounds.h"
#include "model/tree/MeshNodeViewModel.h"
#include "shell/ApplicationManager.h"
#include "shell/SessionState.h"

namespace brindlow {

COMPONENT(PoseController, FIELD(uiManager_).Required(), FIELD(animator_).Required(), FIELD(renderer_).Required())

// Adds the MeshNodeViewModel from which the registry, the room transition and the bounding box take a model's size.
void PoseController::OnWake() {
  // Has to precede MeasureBounds, which uses the MeshNodeViewModel without a null check.
  Owner().GetOrAdd<MeshNodeViewModel>()->SelfGenerateBounds();
  MeasureBounds();
}

void PoseController::Initialise(int initialPose) {
  // The exchange returns the old flag, so a second call only warns and the panel does not
  // subscribe to its events twice.
  if (std::exchange(hasInitialised_, true)) return engine::Log::Warning("PoseController has already initialised");
  uiManager_->Initialise(*this);
  ChangePose(initialPose);
}

ComponentInstance* PoseController::ComponentInstance() const {
  return Owner().GetInParents<brindlow::ComponentInstance>(engine::Reach::InactiveToo);
}

void PoseController::ChangePose(int index) {
  // The index starts at 0, so an initial pose of 0 also ends here, with nothing set or published.
  if (index == currentPoseIndex_) return;
  SetPose(index);
  ILayoutActionListener* listener = SessionState::Publish(ApplicationManager::Instance().LayoutActionListener());
  if (listener && ComponentInstance()) listener->PoseablePoseChange(ComponentInstance()->InstanceId(), index);
}

void PoseController::SetPose(int index) {
  currentPoseIndex_ = index;
  animator_->SetNumber("PoseIndex", index);
  LayoutComponent* record = ComponentInstance() ? ComponentInstance()->LinkedLayoutData() : nullptr;
  // The cast gives null without a record or for another kind of component; the pose is then shown
  // but not recorded. Index 3 is stored as the text "3".
  if (auto* poseable = dynamic_cast<LayoutComponentPoseable*>(record)) poseable->Pose = std::to_string(index);
  uiManager_->EnsureCorrectDropdownItem(index);
  // A change during a running fit needs no second routine, as the first still waits for the
  // animator to rest.
  if (!fitting_ && Owner().IsActiveInHierarchy()) fitting_ = StartRoutine(FitBoxToPose());
}

void PoseController::MeasureBounds() {
  // Goes from the renderer's space to the world and on into this object's space, so the figure's
  // place in the room does not affect the box.
  const engine::Bounds bounds =
      engine::Transformed(renderer_->LocalBounds(), Owner().WorldToLocal() * renderer_->Owner().LocalToWorld());
  Owner().Get<MeshNodeViewModel>()->SetBounds({.meshBounds = bounds, .rendererBounds = bounds});
}

engine::Routine PoseController::FitBoxToPose() {
  co_await engine::Until([this] { return animator_->IsAtRest(); });
  MeasureBounds();
  brindlow::ComponentInstance* component = ComponentInstance();
  if (!component) co_return;
  // Noted before the rebuild, so that a hidden box stays hidden after it.
  const bool wasShowing = component->IsBoundingBoxShowing();
  component->BuildBounds(true);
  component->BoundingBox()->SetActive(wasShowing);
}

}  // namespace brindlow
