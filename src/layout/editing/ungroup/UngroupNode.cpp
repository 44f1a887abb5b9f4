/*
 * Swaps a node of a scenery for its detailed model and back. The behaviour is asked for the model,
 * and the detail's id is held here from AwaitReplacement() on; the loaded model then takes the
 * place of the node's block, and the node is only switched off. UndoUngroup() switches it on again
 * and removes the detail by that id. Initialise() must run first, since the rest uses the
 * references it sets.
 */
#include "layout/editing/ungroup/UngroupNode.h"

#include "layout/editing/LayoutBehaviour.h"
#include "layout/editing/ProductionLayoutManager.h"
#include "layout/editing/ungroup/UngroupBehaviour.h"
#include "layout/editing/ungroup/UngroupManager.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/Hierarchy.h"
#include "layoutmodel/components/SceneryAssembly.h"
#include "layoutmodel/components/SceneUpdates.h"
#include "model/tree/MeshNodeViewModel.h"
#include "shell/SessionState.h"

namespace brindlow {

using engine::SceneObject;
using engine::Vec3;

void UngroupNode::Initialise(brindlow::UngroupBehaviour& behaviour, brindlow::UngroupObject entry) {
  ungroupBehaviour_ = &behaviour;
  ungroupObject_ = std::move(entry);
  boundingBoxCompInst_ = ComponentInstance::EnsureComponentInstance(Owner(), behaviour.Owner());
}

void UngroupNode::SetBoundsState(bool isHovered, SceneObject& hoveredNode) {
  const UngroupManager& manager = *UngroupManager::Instance;
  ComponentInstance* part = ComponentInstance::EnsureComponentInstance(hoveredNode, ungroupBehaviour_->Owner());
  if (isHovered)
    part->ShowBoundingBox(manager.HoveredMaterial());
  else
    part->HideBoundingBox();
  // Comes after the part's own box: if the hovered part is this node, hiding its box above is
  // followed by showing it here in the normal material.
  boundingBoxCompInst_->ShowBoundingBox(isHovered ? manager.HoveredMaterial() : manager.BoundingBoxMaterial());
}

void UngroupNode::RequestNodeUngroup(Cause cause) {
  ungroupBehaviour_->UngroupChildNode(*this, cause);
}

// Where the node would have to stand for its block to be where it is now.
engine::Pose UngroupNode::BlockPose() const {
  return Hierarchy::PoseUnder(Hierarchy::BlockOf(Owner()), Owner().Parent());
}

// The detail is modelled in the node's own frame and units.
void UngroupNode::LinkUngroupedReplacement(SceneObject& model) {
  // Must precede BlockPose(), which could otherwise read a part in mid-motion.
  for (auto* part : Owner().GetAllBelow<ComponentInstance>()) part->EndTransformAnimation();  // it may still glide
  const auto [position, rotation] = BlockPose();
  model.SetParent(Owner().Parent(), engine::KeepPose::Local);
  model.SetLocalPose(position, rotation);
  model.SetLocalScale(Owner().LocalScale());
  // A pose or scale on the model's top mesh node would add to the one just set, so it is reset.
  if (const auto* top = model.GetBelow<MeshNodeViewModel>()) {
    top->Owner().SetLocalPose(Vec3(0), engine::kNoRotation);
    top->Owner().SetLocalScale(Vec3(1));
  }
  auto* detail = model.Get<ComponentInstance>();
  detail->OriginalParentTransform = model.Parent();
  detail->DetailOf = &Owner();
  detail->SetOriginalRotation(rotation);
  detail->UpdateStartingPositionAndRotation();
  detail->RecalculateBounds();
  detail->UpdateTransform();
  // Only now, after pose and scale were read from the node. It has to stay in existence for
  // UndoUngroup().
  Owner().SetActive(false);
  SceneUpdates::MeshesMoved(model);
  const int sceneryId = ungroupBehaviour_->Owner().Get<SceneryAssembly>()->InstanceId();
  BaseComponentManager::Instance->AddDisassembledScenery(sceneryId, *detail);
  ProductionLayoutManager::Instance->PlaceWaitingParts(sceneryId);
}

void UngroupNode::UndoUngroup() {
  Owner().SetActive(true);
  // Cleared before the removal, so IsUngrouped() is already false while the calls below run, and a
  // second undo stops at the next line.
  const std::optional<int> id = std::exchange(replacementId_, std::nullopt);
  if (!id) return;
  // A detail that was moved leaves its block in its place.
  ComponentInstance* detail = FindComponent(*id);
  const bool isMoved = detail && detail->DetailOf && detail->HasComponentMoved();
  // Read before the removal and given to the block after it. A detail that is still loading has no
  // pose to carry over, but its id is removed all the same.
  const std::optional<engine::Pose> moved = isMoved ? std::optional(detail->NodePose()) : std::nullopt;
  // For late joiners: else the state would keep the detail's pose, and not tell that its id is spent.
  if (ILayoutActionListener* listener = SessionState::Publish(ApplicationManager::Instance().LayoutActionListener()))
    listener->ComponentRemove(*id, true);
  LayoutBehaviour::Instance->ComponentRemove(*id, true);
  if (moved) boundingBoxCompInst_->SetLocalPose(*moved);
}

}  // namespace brindlow
