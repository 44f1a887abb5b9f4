#include "layoutmodel/components/ComponentPicker.h"

#include "input/pointer/GazeRayHandler.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/LayoutHelpers.h"
#include "layoutmodel/components/SceneryAssembly.h"
#include "layoutmodel/groups/GroupingManager.h"
#include "layoutmodel/IGrabFilter.h"

namespace brindlow {

std::vector<ComponentInstance*> PickedComponent::Members() const {
  if (GroupIndex >= 0 && GroupingManager::Instance)
    return GroupingManager::Instance->GetGroupedComponentCollection(GroupIndex);
  return Instance ? std::vector{Instance} : std::vector<ComponentInstance*>();
}

PickedComponent ComponentPicker::UnderRay(const GazeRayHandler* ray) {
  return At(ray && !ray->IsOnUI() ? ray->FocusedObject() : nullptr);
}

PickedComponent ComponentPicker::At(engine::SceneObject* focused) {
  if (!focused || (IGrabFilter::Instance && !IGrabFilter::Instance->CanBeGrabbed(*focused))) return {};
  PickedComponent picked{.Focused = focused, .Instance = focused->GetInParents<ComponentInstance>()};
  picked.Scenery = picked.Instance ? picked.Instance->Scenery() : SceneryAssembly::Around(*focused);
  if (!picked.Instance) return picked;
  picked.Original = &picked.Instance->Original();
  if (const auto* member = picked.Instance->Owner().Get<GroupedComponent>()) picked.GroupIndex = member->GroupedIndex();
  if (const BaseComponentManager* registry = BaseComponentManager::Instance)
    picked.IsLocked = LayoutHelpers::DetermineComponentLockedStatus(picked.Original, *registry, picked.Record);
  return picked;
}

}  // namespace brindlow
