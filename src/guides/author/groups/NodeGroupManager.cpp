/*
 * Runs the picking of nodes for a group and turns the picks into members. BeginMultiSelect makes a
 * handler and gives it to the grab behaviour, EndMultiSelect takes it back, and at most one is
 * active at a time. The tasks that add picks hold the handler themselves, so they can go on after
 * picking has ended. Adding and removing members is spread over slices, so the loops check after
 * each pause that the assembly or group still exists.
 */
#include "guides/author/groups/NodeGroupManager.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "guides/author/commands/AssemblyMethods.h"
#include "guides/author/groups/GroupMultiSelectHandler.h"
#include "guides/author/groups/GroupsPanel.h"
#include "guides/hands/GuidesGrabBehaviour.h"
#include "guides/objects/AssemblyNodeGroup.h"
#include "guides/objects/GuideAssembly.h"
#include "guides/objects/GuideAssemblyNode.h"
#include "guides/objects/GuidesObject.h"
#include "model/tree/CADNode.h"
#include "shell/StringExtensions.h"

using namespace engine;

namespace brindlow {

COMPONENT(NodeGroupManager, FIELD(groupsPanel_).Required())

namespace {

constexpr double kSliceMilliseconds = 2;

// An object that has lost its record counts as deleted, even if the pointer to it still works.
bool IsThere(const GuidesObject* object) {
  return object && object->HasRecord();
}

}  // namespace

void NodeGroupManager::OnWake() {
  // The first manager to wake stays the instance; a later one destroys itself and leaves Instance
  // untouched.
  if (Instance) {
    Log::Error("There are multiple NodeGroupManagers active in the scene.");
    return Owner().World().Destroy(this);
  }
  Instance = this;
}

bool NodeGroupManager::NodeAlreadyInGroup(const CADNode& node) {
  // A node without a guide object can't be a member, so null means no.
  const GuideAssemblyNode* guideNode = GuideAssemblyNode::Of(&node);
  return guideNode && guideNode->IsInGroup();
}

bool NodeGroupManager::IsNameTaken(const GuideAssembly& assembly, const std::string& name,
                                   const AssemblyNodeGroup* except) {
  using StringExtensions::RemoveWhitespace;
  return std::ranges::any_of(assembly.Groups(), [&](const auto& group) {
    // For example, "Left Door" and "LeftDoor" clash. With the group itself as `except`, it can
    // still be changed from one spelling to the other.
    return group.Get() != except && RemoveWhitespace(group->Name()) == RemoveWhitespace(name);
  });
}

void NodeGroupManager::ShowGroupsPanel(GuideAssembly& assembly) {
  groupsPanel_->SetPanelActiveState(true, &assembly);
}

void NodeGroupManager::HideGroupsPanel() {
  groupsPanel_->SetPanelActiveState(false);
}

void NodeGroupManager::RenameGroup(AssemblyNodeGroup& group, const std::string& newName) {
  // The assembly finds the group by its current name. Nothing is checked here, so callers ask
  // IsNameTaken first.
  group.ParentAssembly()->ChangeGroupName(group.Name(), newName);
}

// Picking ---------------------------------------------------------------------------------------------

void NodeGroupManager::BeginMultiSelect(GuideAssembly& assembly, CADNode& node) {
  // Ends a running multi-select first, since replacing its handler directly would leave its
  // highlights on the model.
  EndMultiSelect();
  SetActiveHandler(std::make_shared<GroupMultiSelectHandler>(assembly));
  // The handler is made active before it gets its first node, which is marked as the core node of
  // the new group.
  activeHandler_->AddNode(node, true);
}

void NodeGroupManager::BeginMultiSelect(AssemblyNodeGroup& activeGroup) {
  EndMultiSelect();
  SetActiveHandler(std::make_shared<GroupMultiSelectHandler>(activeGroup));
}

void NodeGroupManager::EndMultiSelect() {
  if (!activeHandler_) return;
  // Must come before the handler is let go, as the handler knows which nodes it has highlighted.
  activeHandler_->RemoveHighlights();
  SetActiveHandler(nullptr);
}

void NodeGroupManager::SetActiveHandler(Handler handler) {
  activeHandler_ = std::move(handler);
  // The grab behaviour gets a raw pointer that doesn't keep the handler alive. It is therefore
  // told of every change, with false and null at the end.
  if (GuidesGrabBehaviour* grab = GuidesGrabBehaviour::Instance)
    grab->SetGroupNodeSelectionModeActive(activeHandler_ != nullptr, activeHandler_.get());
}

// Members ---------------------------------------------------------------------------------------------

Task<AssemblyNodeGroup*> NodeGroupManager::CreateGroupFromMultiSelection(Handler handler) {
  return AddPickedNodes(std::move(handler));
}

// The same steps as for a new group, because the handler supplies the assembly and the group name
// in both cases.
Task<AssemblyNodeGroup*> NodeGroupManager::AddNodesToExistingGroupFromMultiSelection(Handler handler) {
  return AddPickedNodes(std::move(handler));
}

// All are detached before the first joins, so that each has stored where it stood in the assembled model.
Task<AssemblyNodeGroup*> NodeGroupManager::AddPickedNodes(Handler handler) {
  // A copy, because the selection can change or be cleared while this task is paused.
  const std::vector<Ref<CADNode>> picked = handler->SelectedNodes();
  TimeSlice slice(kSliceMilliseconds);
  for (const Ref<CADNode>& node : picked) {
    // Checked before each node, since the assembly can be deleted during any pause.
    if (!IsThere(handler->Assembly())) co_return nullptr;
    AssemblyMethods::DetachNode(*node);
    co_await slice;
  }
  Ref<AssemblyNodeGroup> group;
  for (const Ref<CADNode>& node : picked) {
    if (!IsThere(handler->Assembly())) co_return nullptr;
    // Say A and B are picked for "Doors". A joins, and the user renames the group to "Gates"
    // during the pause. B then takes the name from the group and joins "Gates"; with the handler's
    // name it would ask for "Doors" again.
    const std::string name = group ? group->Name() : handler->Name();  // it may be renamed meanwhile
    // Passes over a node that has no guide object or has got into a group in the meantime.
    if (GuideAssemblyNode* member = GuideAssemblyNode::Of(node); member && !member->IsInGroup())
      handler->Assembly()->AddNodeToGroup(*member, name);
    group = handler->Assembly()->FindGroup(name);
    co_await slice;
  }
  // If nothing was picked, the loops found no group, so an existing one is looked up by the
  // handler's name.
  co_return IsThere(handler->Assembly()) && !group ? handler->Assembly()->FindGroup(handler->Name()) : group.Get();
}

Routine NodeGroupManager::RemoveAllMembers(Ref<AssemblyNodeGroup> group) {
  group->DeleteGhostsOnAllSteps();  // else they would be made anew for each member that leaves
  TimeSlice slice(kSliceMilliseconds);
  // The group is tested first, because it dissolves as its members leave and its list can't be
  // read after that.
  while (IsThere(group) && !group->NodesInGroup().empty()) {
    // Takes the last member each time and reads the list anew, so no position or iterator has to
    // outlast a pause.
    group->ParentAssembly()->RemoveNodeFromGroup(*group->NodesInGroup().back(), group->Name());
    co_await slice;
  }
}

}  // namespace brindlow
