/*
 * Helpers that describe, copy, outline, release and move a single component of the layout. They
 * keep no state: it lives in the component and in the managers they call, several of which may be
 * absent. Release belongs before Move or Place when the component may be held, because neither of
 * those two ends a grab.
 */
#include "pathanalysis/setup/SetUpComponent.h"

#include "engine/core/Layers.h"
#include "engine/ui/Sprite.h"
#include "layout/editing/grab/GrabManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/groups/GroupingManager.h"
#include "manipulation/box/ManipulationManager.h"
#include "model/ObjectDuplicator.h"
#include "model/outline/ActiveOutlineEffects.h"
#include "model/tree/MeshNodeViewModel.h"
#include "shell/SceneObjectExtensions.h"
#include "ui/ghosts/GhostVisuals.h"
#include "ui/space/GlobalMaterialsManager.h"
#include "web/records/CADFile.h"

namespace brindlow::SetUpComponent {

namespace {

// Null when the component has no mesh node, so callers test the result before they use it.
OutlineExt* OutlineOf(const ComponentInstance& component) {
  MeshNodeViewModel* node = component.MeshNodeVM();
  return node ? node->Outline() : nullptr;
}

}  // namespace

// The CAD file's name comes first; a component without a file goes by the name of its scene
// object.
std::string Name(const ComponentInstance& component) {
  return component.CADFile() ? component.CADFile()->Name : component.Owner().Name();
}

std::shared_ptr<engine::Sprite> Thumbnail(const ComponentInstance& component) {
  const auto picture = component.CADFile() ? component.CADFile()->ImageSprite() : nullptr;
  return picture ? engine::Sprite::Of(picture) : nullptr;
}

// Empty when the component is in no group or there is no grouping manager.
std::vector<ComponentInstance*> OtherGroupMembers(const ComponentInstance& component) {
  const auto* member = component.Owner().Get<GroupedComponent>();
  if (!member || !GroupingManager::Instance) return {};
  // This vector is a copy, so taking the component out of it leaves the manager's own collection
  // as it was.
  std::vector<ComponentInstance*> members =
      GroupingManager::Instance->GetGroupedComponentCollection(member->GroupedIndex());
  std::erase(members, &component);
  return members;
}

GhostVisuals* MakeGhost(ComponentInstance& component, const std::string& kind) {
  component.HideBoundingBox();  // or it would be copied
  engine::SceneObject* clone =
      ObjectDuplicator::DuplicateObject(component.Owner(), true, BaseGlobalMaterialsManager::Instance->GhostCloneMat());
  assert(clone && "a component lies on a layer that is copied");
  // The component itself may currently be a child of a hand's holder or a manipulation box.
  if (component.OriginalParentTransform) clone->SetParent(component.OriginalParentTransform);
  clone->SetName(kind + " GHOST: (" + component.Owner().Name() + ")");
  SceneObjectExtensions::SetLayerRecursively(clone, engine::kCadModelLayer);
  auto* ghost = clone->Add<GhostVisuals>();
  ghost->Initialise(component.Owner(), *clone, false);
  ghost->SetAllCollidersActiveState(false);
  return ghost;
}

// The node is added to the active outlines first, then coloured and sized. Without an outline on
// the node, both settings are skipped.
void ShowOutline(ComponentInstance& component, const engine::Color& colour, float width) {
  ActiveOutlineEffects::Add(component.MeshNodeVM(), true);
  SetOutlineColour(component, colour);
  if (OutlineExt* outline = OutlineOf(component)) outline->SetOutlineWidth(width);
}

void SetOutlineColour(ComponentInstance& component, const engine::Color& colour) {
  if (OutlineExt* outline = OutlineOf(component)) outline->SetOutlineColor(colour);
}

void HideOutline(ComponentInstance& component) {
  ActiveOutlineEffects::Remove(component.MeshNodeVM(), true);
}

// TerminateAllGrabs is not limited to this component, so it is called only when this one is held;
// grabs of other components then end as well.
void Release(ComponentInstance& component) {
  if (component.HasActiveGrabs() && GrabManager::Instance) GrabManager::Instance->TerminateAllGrabs(false);
  if (ManipulationManager::Instance) ManipulationManager::Instance->IfManipulatingDisableManipulation(&component);
}

void Move(ComponentInstance& component, const engine::Pose& pose) {
  component.SetWorldPose(pose);
  component.UpdateTransform();
}

// With no original parent, or when that is the current parent, the pose serves directly as the
// local one. Otherwise something else holds the component, and the pose goes through world space:
// for an unrotated, unscaled layout at (10, 0, 0), position (1, 0, 2) becomes (11, 0, 2).
void Place(ComponentInstance& component, const engine::Pose& poseInLayout) {
  const engine::SceneObject* layout = component.OriginalParentTransform;
  if (!layout || layout == component.Owner().Parent()) return component.SetLocalPose(poseInLayout);
  // The order of the product matters: the layout's rotation is applied on top of the one within
  // the layout.
  component.SetWorldPose({layout->ToWorld(poseInLayout.position), layout->Rotation() * poseInLayout.rotation});
}

}  // namespace brindlow::SetUpComponent
