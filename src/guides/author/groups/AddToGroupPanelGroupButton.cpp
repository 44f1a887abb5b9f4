/*
 * Adds a toggle to the group button, and tells the groups panel when its group is switched on or
 * off. A row starts switched off each time it is initialised, and only then joins the toggle group
 * found among its parents.
 */
#include "guides/author/groups/AddToGroupPanelGroupButton.h"

#include "engine/data/Fields.h"
#include "engine/ui/Toggle.h"
#include "guides/author/groups/GroupsPanel.h"
#include "guides/author/groups/NodeGroupManager.h"
#include "guides/objects/AssemblyNodeGroup.h"

using namespace engine;

namespace brindlow {

COMPONENT(AddToGroupPanelGroupButton, BASE(GroupsPanelGroupButton), FIELD(toggle_).Required(), METHOD(OnToggled))

void AddToGroupPanelGroupButton::Initialise(AssemblyNodeGroup& group) {
  GroupsPanelGroupButton::Initialise(group);
  toggle_->SetGroup(nullptr);  // which doesn't let its last toggle be switched off
  toggle_->SetOnQuietly(false);
  toggle_->SetGroup(Owner().GetInParents<ToggleGroup>(Reach::InactiveToo));
}

void AddToGroupPanelGroupButton::OnToggled(bool isOn) {
  if (group_) NodeGroupManager::Instance->GroupsPanel()->OnAddToGroupPanelGroupButtonToggled(isOn, *group_);
}

}  // namespace brindlow
