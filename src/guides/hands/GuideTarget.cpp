/*
 * Decides which guide object a scene object stands for, and which instance a grab would move.
 * Outside the scenery both are simply looked up through the parents. Inside it, the author's rules
 * pick the single part or its group, and the operator's rules look for whatever has a ghost to go
 * to. A target without an instance can be seen, but neither grabbed nor boxed.
 */
#include "guides/hands/GuideTarget.h"

#include "guides/objects/AssemblyNodeGroup.h"
#include "guides/objects/GuideAssembly.h"
#include "guides/objects/GuideAssemblyNode.h"
#include "guides/objects/GuidesGhost.h"
#include "guides/ui/camera/CameraSystem.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/SceneryAssembly.h"
#include "layoutmodel/package/LayoutComponent.h"

namespace brindlow {

using engine::SceneObject;

namespace {

GuideTarget InAssembly(GuidesObject* object, SceneObject& moved, SceneObject& root) {
  return {.Object = object, .Instance = ComponentInstance::EnsureComponentInstance(moved, root)};
}

GuideTarget WholeGroup(AssemblyNodeGroup& group) {
  return InAssembly(&group, group.Owner(), group.Owner());
}

GuideTarget ForAuthor(SceneObject& focused, SceneObject& top) {
  auto* object = focused.Get<GuidesObject>();
  if (object && object->IsAssemblyNode()) {
    AssemblyNodeGroup* group = object->AsAssemblyNode()->Group();
    return group ? WholeGroup(*group) : InAssembly(object, focused, top);
  }
  // A ghost is moved by its active transform, not by the mesh that was hit.
  if (auto* ghost = focused.GetInParents<GuidesGhost>()) return InAssembly(ghost, *ghost->ActiveTransform(), top);
  // Two cases end here without an instance: an object that is neither node, ghost nor assembly,
  // and a mesh outside any guide assembly.
  if (object ? !object->IsAssembly() : !focused.GetInParents<GuideAssembly>()) return {.Object = object};
  // What is left lies in an assembly but has no node of its own, so object is null or the assembly
  // itself.
  GuideTarget part = InAssembly(object, focused, top);
  part.IsUndetachedNode = true;
  return part;
}

// The nearest node or group above an assembled one that has a ghost, and so carries it along.
GhostParent* CheckForGhostsInAssembledTree(const GhostParent& assembled) {
  for (SceneObject* above = assembled.Owner().Parent(); above; above = above->Parent())
    if (auto* carrier = above->Get<GhostParent>(); carrier && carrier->HasGhost()) return carrier;
  return nullptr;
}

GuideTarget ForOperator(SceneObject& focused, SceneObject& top, bool isSelecting) {
  auto* object = focused.GetInParents<GuidesObject>();
  if (!object || !object->IsAssemblyNode()) return {.Object = object};
  GuideAssemblyNode& node = *object->AsAssemblyNode();
  AssemblyNodeGroup* group = node.Group();
  GhostParent& part = group ? static_cast<GhostParent&>(*group) : node;
  // A ghost of its own comes before everything else, for a selector too.
  if (part.HasGhost()) return group ? WholeGroup(*group) : InAssembly(&node, node.Owner(), top);

  const bool isAssembled = group ? group->IsAssembled() : node.IsAssembled();
  const bool isAskedFor = isSelecting && part.SelectionRequired();
  // An assembled part moves with whatever carries it, so the carrier is the target. In select mode
  // a part that has to be selected stays the target itself, or the operator could not pick it.
  if (GhostParent* carrier = isAssembled && !isAskedFor ? CheckForGhostsInAssembledTree(part) : nullptr)
    return {.Object = carrier, .Instance = carrier->CompInstance()};
  // On a top node the instance is the piece hit, so that a wrong selection can be labelled with
  // that piece and not with the whole assembly.
  if (isSelecting && !group) return InAssembly(&node, node.IsTopNode() ? focused : node.Owner(), top);
  return {.Object = &part};
}

}  // namespace

GuideTarget GuideTarget::At(SceneObject& focused, Role role) {
  const SceneryAssembly* scenery = SceneryAssembly::Around(focused);
  if (!scenery)
    return {.Object = focused.GetInParents<GuidesObject>(), .Instance = focused.GetInParents<ComponentInstance>()};
  GuideTarget target = role == Role::Author ? ForAuthor(focused, scenery->Owner())
                                            : ForOperator(focused, scenery->Owner(), role == Role::Selector);
  target.IsInScenery = true;
  return target;
}

// No instance, or one without a record, counts as movable, so callers test Instance as well.
bool GuideTarget::IsMovable() const {
  const LayoutComponent* record = Instance ? Instance->LinkedLayoutData() : nullptr;
  return !record || record->Type == LayoutComponent::ComponentType::Movable;
}

bool GuideTarget::IsHandHeldCamera() const {
  return Instance && Instance->Owner().GetInParents<CameraSystem>();
}

}  // namespace brindlow
