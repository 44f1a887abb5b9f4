/*
 * Turns trigger presses into changes of group membership while the grouping mode is on. The index
 * of the group being edited is kept between presses, and the first pick sets it. A change goes to
 * the grouping manager, then to a listener if there is one, and last into the undo history.
 */
#include "layout/editing/arrange/GroupingBehaviour.h"

#include "engine/data/Fields.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/ComponentPicker.h"
#include "layoutmodel/groups/GroupingManager.h"
#include "layoutmodel/undo/GroupingAction.h"
#include "layoutmodel/undo/UndoManager.h"
#include "manipulation/Pointer.h"

namespace brindlow {

COMPONENT(GroupingBehaviour)

void GroupingBehaviour::OnStart() {
  LayoutBehaviour::Instance->SetTool(InteractionMode::ComponentGrouping, this);
}

void GroupingBehaviour::EnableGrouping() {
  if (std::exchange(hasEvents_, true)) return;
  GroupingManager::Instance->SetGroupingVisibility(true);
  Pointer::Hand()->TriggerPressed.Add(this, &GroupingBehaviour::GroupComponent);
}

void GroupingBehaviour::DisableGrouping() {
  // Forgotten before the early return, so the next session starts with a fresh first pick.
  currentGroupCollectionIndex_.reset();
  if (!std::exchange(hasEvents_, false)) return;
  if (GroupingManager::Instance) GroupingManager::Instance->SetGroupingVisibility(false);
  if (Pointer::Hand()) Pointer::Hand()->TriggerPressed.RemoveAll(this);
}

void GroupingBehaviour::GroupComponent() {
  const PickedComponent picked = ComponentPicker::UnderRay(Pointer::Ray());
  if (!picked.IsComponent()) return;
  const auto* member = picked.Original->Owner().Get<GroupedComponent>();
  const int previousIndex = member ? member->GroupedIndex() : -1;
  if (!currentGroupCollectionIndex_) {
    // A first pick that is already grouped just selects its group; an ungrouped one gets a new
    // index and falls through to join it.
    currentGroupCollectionIndex_ = member ? previousIndex : GroupingManager::Instance->GetNextGroupIndex();
    if (member) return;
  }
  const int current = *currentGroupCollectionIndex_;
  // With group 3 current, picking a member of 3 gives -1 (out of the group), and a member of 5
  // moves to 3.
  ChangeGroup(*picked.Original, previousIndex, previousIndex == current ? -1 : current);
}

void GroupingBehaviour::ChangeGroup(const ComponentInstance& component, int previousIndex, int newIndex) const {
  GroupingManager& groups = *GroupingManager::Instance;
  groups.GroupingComponent(component.InstanceId(), newIndex);
  // The colour is that of the current group even when the component leaves it, so the index must
  // be set before this call.
  if (ILayoutActionListener* listener = ApplicationManager::Instance().LayoutActionListener())
    listener->GroupComponent(component.InstanceId(), newIndex, groups.GroupColour(*currentGroupCollectionIndex_));
  UndoManager::Instance().Record(std::make_shared<GroupingAction>(&component, previousIndex, newIndex));
}

}  // namespace brindlow
