/*
 * Decides whether a component counts as locked, first by its own record and then by those of its
 * group.
 */
#include "layoutmodel/components/LayoutHelpers.h"

#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/groups/GroupingManager.h"

namespace brindlow::LayoutHelpers {

bool DetermineComponentLockedStatus(const ComponentInstance* instance, const BaseComponentManager& registry,
                                    std::shared_ptr<LayoutComponent>& record) {
  // Record is overwritten on each call, also with null, so the caller gets it whatever the answer
  // is. A record implies an instance, which makes the dereference below valid.
  record = instance ? registry.GetLayoutData(instance->Owner()) : nullptr;
  if (!record) return false;
  if (record->IsLocked()) return true;
  const auto* member = instance->Owner().Get<GroupedComponent>();
  if (!member || !GroupingManager::Instance) return false;
  for (const ComponentInstance* other :
       GroupingManager::Instance->GetGroupedComponentCollection(member->GroupedIndex()))
    if (const auto otherRecord = registry.GetLayoutData(other->Owner()); otherRecord && otherRecord->IsLocked())
      return true;
  return false;
}

}  // namespace brindlow::LayoutHelpers
