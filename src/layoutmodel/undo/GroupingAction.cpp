/*
 * Replays a change of group by passing the recorded index to GroupingManager, and then reports the
 * result with its colour to the layout action listener. Undo and Redo both come through MoveTo and
 * differ only in the index.
 */
#include "layoutmodel/undo/GroupingAction.h"

#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/groups/GroupingManager.h"
#include "layoutmodel/LayoutActions.h"
#include "layoutmodel/undo/UndoActions.h"
#include "shell/ApplicationManager.h"

namespace brindlow {

// A null component is stored as kNoId instead of being dereferenced.
GroupingAction::GroupingAction(const ComponentInstance* component, int previousGroupIndex, int newGroupIndex)
    : GroupingAction(component ? component->InstanceId() : ComponentInstance::kNoId, previousGroupIndex,
                     newGroupIndex) {}

void GroupingAction::NetworkUndoAction(IUndoActionListener& listener) const {
  listener.Group(instanceId_, previousGroupIndex_, newGroupIndex_);
}

void GroupingAction::MoveTo(int groupIndex) const {
  const ComponentInstance* component = instanceId_ < 0 ? nullptr : FindComponent(instanceId_);
  // If neither index is a group, there is nothing to change. From -1 to 3 it goes on: undo passes
  // -1, and redo passes 3.
  if (!component || !GroupingManager::Instance || (previousGroupIndex_ < 0 && newGroupIndex_ < 0)) return;
  GroupingManager::Instance->GroupingComponent(instanceId_, groupIndex);

  ILayoutActionListener* listener = ApplicationManager::Instance().LayoutActionListener();
  if (!listener) return;
  // Read after the regrouping, so the colour sent is the one that the component has now. Without a
  // GroupedComponent a default colour is sent.
  const auto* member = component->Owner().Get<GroupedComponent>();
  const engine::Color colour = member ? member->GetCurrentMaterialColour() : engine::Color();
  listener->GroupComponent(instanceId_, groupIndex, {colour.r, colour.g, colour.b});
}

}  // namespace brindlow
