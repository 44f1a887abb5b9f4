// The snap ghost: a transparent copy at a grabbed component's starting pose, to which the component can snap back.
#include "engine/core/Layers.h"
#include "engine/render/MeshRenderer.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "model/ObjectDuplicator.h"
#include "shell/SceneObjectExtensions.h"
#include "ui/ghosts/GhostVisuals.h"
#include "ui/space/GlobalMaterialsManager.h"

namespace brindlow {

using engine::SceneObject;

void ComponentInstance::CreateGhostClone() {
  // Without a materials manager nothing is made, and the next grab tries again.
  if (ghostVisuals_ || !GlobalMaterialsManager::Instance) return;
  SceneObject* clone =
      ObjectDuplicator::DuplicateObject(Owner(), true, GlobalMaterialsManager::Instance->GhostCloneMat());
  if (!clone) return;
  clone->SetName("Grab Snap GHOST: (" + Owner().Name() + ")");
  // The parent comes first, because the starting pose is relative to it.
  clone->SetParent(OriginalParentTransform);
  clone->SetLocalPose(originalPosition_, layoutStartingRotation_);
  SceneObjectExtensions::SetLayerRecursively(clone, engine::kCadModelLayer);
  ghostVisuals_ = clone->Add<GhostVisuals>();
  ghostVisuals_->Initialise(Owner(), *clone, false);
  ghostVisuals_->SetAllCollidersActiveState(false);
  clone->SetActive(false);
}

void ComponentInstance::StartGhostsOnGrab() {
  CreateGhostClone();
  if (!ghostVisuals_ || !Owner().IsActiveInHierarchy()) return;
  // Set again at each grab, since UpdateStartingPositionAndRotation may have changed the starting
  // pose after the copy was made.
  ghostVisuals_->Owner().SetLocalPose(originalPosition_, layoutStartingRotation_);
  if (!ghostCheck_) ghostCheck_ = StartRoutine(CheckIfGhostShouldSpawn());
}

engine::Routine ComponentInstance::CheckIfGhostShouldSpawn() {
  // The ghost appears only once the component has left the snapping range, not at the moment of
  // the grab.
  co_await engine::Until([this] { return !IsComponentInSnappingRange(); });
  ShowGhost();
}

void ComponentInstance::ShowGhost() {
  if (!ghostVisuals_ || GhostCreated()) return;
  ghostVisuals_->Owner().SetActive(true);
  ghostVisuals_->EnableVisuals(Owner(), ghostVisuals_->Owner());
}

void ComponentInstance::StopGhosts() {
  // The check is stopped before anything else; one still waiting could show the ghost after the
  // grab has ended.
  ghostCheck_.Stop();
  if (!GhostCreated()) return;
  ghostVisuals_->DisableVisuals();
  ghostVisuals_->Owner().SetActive(false);
}

// True only while the ghost is shown; a copy that exists but is inactive doesn't count.
bool ComponentInstance::GhostCreated() const {
  return ghostVisuals_ && ghostVisuals_->Owner().IsActiveInHierarchy();
}

bool ComponentInstance::IsComponentInSnappingRange() const {
  // Without a box there is no range, so the wait in CheckIfGhostShouldSpawn ends at once.
  if (!ghostVisuals_ || !box_) return false;
  const auto* renderer = Owner().Get<engine::MeshRenderer>();
  const engine::Vec3 position = renderer ? renderer->WorldBounds().Centre() : Owner().Position();
  // The range grows with the box: a world size of (2, 1, 2) has a diagonal of 3, and the range is
  // 3 / SNAP_RANGE_DIVIDER.
  return glm::distance(position, ghostVisuals_->GhostPosition()) < glm::length(box_->WorldScale()) / SNAP_RANGE_DIVIDER;
}

}  // namespace brindlow
