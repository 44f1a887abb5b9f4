/*
 * Turns the object that a ray meets into a PickedComponent. UnderRay hands the focused object to
 * At, which asks the grab filter, looks for the nearest ComponentInstance and derives scenery,
 * original, group and lock state from it. PartOfComponent is a separate path: it goes by the
 * number of meshes and may give the focused object an instance.
 */
#include "layoutmodel/components/ComponentPicker.h"

#include "engine/render/MeshRenderer.h"
#include "input/pointer/GazeRayHandler.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/LayoutHelpers.h"
#include "layoutmodel/components/SceneryAssembly.h"
#include "layoutmodel/groups/GroupingManager.h"
#include "layoutmodel/IGrabFilter.h"

namespace brindlow {

namespace {

// Pointing at a part already gives it a ComponentInstance. Without an id it still belongs to the component or split-off
// part around it.
ComponentInstance* NearestInstance(const engine::SceneObject& focused) {
  for (const engine::SceneObject* object = &focused; object; object = object->Parent()) {
    auto* instance = object->Get<ComponentInstance>();
    if (instance && (!instance->RootTransform || instance->InstanceId() != ComponentInstance::kNoId)) return instance;
  }
  // Reached when each instance on the way up has a RootTransform but no id. The nearest one is
  // then better than none.
  return focused.GetInParents<ComponentInstance>();
}

}  // namespace

std::vector<ComponentInstance*> PickedComponent::Members() const {
  return Instance ? GroupingManager::MovedWith(*Instance) : std::vector<ComponentInstance*>();
}

PickedComponent ComponentPicker::UnderRay(const GazeRayHandler* ray) {
  return At(ray && !ray->IsOnUI() ? ray->FocusedObject() : nullptr);
}

PickedComponent ComponentPicker::At(engine::SceneObject* focused) {
  if (!focused || (IGrabFilter::Instance && !IGrabFilter::Instance->CanBeGrabbed(*focused))) return {};
  PickedComponent picked{.Focused = focused, .Instance = NearestInstance(*focused)};
  // An instance knows its own scenery; only without one does the hierarchy decide.
  picked.Scenery = picked.Instance ? picked.Instance->Scenery() : SceneryAssembly::Around(*focused);
  // An unsplit piece of scenery ends here, with no Original or Record, group index -1 and not
  // locked.
  if (!picked.Instance) return picked;
  picked.Original = &picked.Instance->Original();
  // The group is read from the picked instance, but the lock and Record below from Original, which
  // differs for a swap alternative.
  if (const auto* member = picked.Instance->Owner().Get<GroupedComponent>()) picked.GroupIndex = member->GroupedIndex();
  if (const BaseComponentManager* registry = BaseComponentManager::Instance)
    picked.IsLocked = LayoutHelpers::DetermineComponentLockedStatus(picked.Original, *registry, picked.Record);
  return picked;
}

ComponentPicker::SplitPart ComponentPicker::PartOfComponent(engine::SceneObject& focused) {
  auto* lowest = focused.GetInParents<ComponentInstance>();
  if (!lowest) return {};
  engine::SceneObject* root = nullptr;
  // There is no break, so the last hit wins and root is the topmost instance, while lowest is the
  // nearest.
  for (engine::SceneObject* node = &focused; node; node = node->Parent())
    if (node->Get<ComponentInstance>()) root = node;
  const bool isOnePiece = MeshesBelow(lowest->Owner()).size() <= 1;  // a figure has only its skin
  return {root, isOnePiece ? lowest : ComponentInstance::EnsureComponentInstance(focused, *root)};
}

std::vector<engine::SceneObject*> ComponentPicker::MeshesBelow(const engine::SceneObject& node) {
  std::vector<engine::SceneObject*> meshes;
  for (const engine::MeshRenderer* renderer : node.GetAllBelow<engine::MeshRenderer>())
    if (renderer->Owner().Layer() == engine::kCadModelLayer && renderer->Owner().Name() != ComponentInstance::BOX_NAME)
      meshes.push_back(&renderer->Owner());
  return meshes;
}

}  // namespace brindlow
