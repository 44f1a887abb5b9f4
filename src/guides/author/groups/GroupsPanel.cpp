/*
 * Runs the views of the groups tab: the listing, adding the displayed node to a group, creating a
 * group and editing one. SetActivePanel() leaves the old view, falls back to the listing where the
 * wanted one lacks what it needs, and fills the new one. During a multi-select the handler holds
 * the picked nodes and reports changes here, where nodeEntries_ holds the rows for them. Joining
 * the nodes runs as a routine, which touches the view afterwards only if the same multi-select is
 * still active.
 */
#include "guides/author/groups/GroupsPanel.h"

#include <utility>

#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/InputField.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/UiText.h"
#include "guides/author/commands/AssemblyMethods.h"
#include "guides/author/groups/GroupMultiSelectHandler.h"
#include "guides/author/groups/GroupsPanelNodeButton.h"
#include "guides/author/groups/NodeGroupManager.h"
#include "guides/author/info/AuthorMenuInfoPanel.h"
#include "guides/author/info/AuthorMenuTabbedPanelManager.h"
#include "guides/hands/GuidesGrabBehaviour.h"
#include "guides/hands/GuidesManipulationHandler.h"
#include "guides/hands/TooltipHandler.h"
#include "guides/objects/AssemblyNodeGroup.h"
#include "guides/objects/GuideAssembly.h"
#include "guides/objects/GuideAssemblyNode.h"
#include "guides/objects/GuidesObject.h"
#include "model/tree/CADNode.h"
#include "shell/StringExtensions.h"
#include "ui/feedback/ButtonBehaviour.h"
#include "ui/messages/ErrorPanelViewModel.h"

using namespace engine;

namespace brindlow {

COMPONENT(GroupsPanel, BASE(TabbedPanel), FIELD(views_).Required(), FIELD(groupsListingPanel_).Required(),
          FIELD(addToGroupPanel_).Required(), FIELD(createNewGroupPanel_).Required(), FIELD(editGroupPanel_).Required(),
          FIELD(noGroupsExistText_).Required(), FIELD(multiAddInstructions_).Required(),
          FIELD(multiAddButton_).Required(), FIELD(endMultiAddButton_).Required(),
          FIELD(deleteConfirmation_).Required(), FIELD(groupListingScrollRect_).Required(),
          FIELD(addToGroupPanelScrollRect_).Required(), FIELD(newGroupNodeListScrollRect_).Required(),
          FIELD(editGroupNodeListScrollRect_).Required(), FIELD(groupListingCreateNewGroupButton_).Required(),
          FIELD(addToExistingGroupButton_).Required(), FIELD(addToGroupButton_).Required(),
          FIELD(createGroupFromMultiSelectButton_).Required(), FIELD(addToGroupTextField_).Required(),
          FIELD(createNewGroupNameInputField_).Required(), FIELD(editGroupNameInputField_).Required(),
          FIELD(groupButtonPrefab_).Required(), FIELD(nodeButtonPrefab_).Required(),
          FIELD(addToGroupPanelButtonPrefab_).Required(), FIELD(errorPanel_).Required(),
          METHOD(OnCreateNewGroupButtonPressed), METHOD(OnAddToExistingGroupPressed), METHOD(OnAddNodeToGroupPressed),
          METHOD(OnCreateGroupPanelGroupNameInputFieldChanged), METHOD(OnCreateGroupButtonPressed),
          METHOD(OnCancelGroupCreationButtonPressed), METHOD(OnCancelEditGroupButtonPressed),
          METHOD(OnMultiAddButtonPressed), METHOD(OnEndMultiAddToGroupPressed), METHOD(OnDeleteGroupConfirmed),
          METHOD(OnGroupNameEdited))

namespace {

constexpr float kNodeRowHeight = 76;

AuthorMenuInfoPanel& InfoPanel() {
  return *AuthorMenuInfoPanel::Instance;
}

NodeGroupManager& Groups() {
  return *NodeGroupManager::Instance;
}

// The top node places the whole assembly, and belongs to no group.
CADNode* NodeThatCanJoin() {
  CADNode* node = InfoPanel().CurrentlyDisplayedNode();
  return node && node->Parent() ? node : nullptr;
}

}  // namespace

void GroupsPanel::OnWake() {
  // Both lists share this function, since both show nodeEntries_. LeaveView() clears the entries
  // without telling the lists, so an index past the end, or an entry whose node is gone, leaves
  // the row as it is.
  const auto fill = [this](GroupsPanelNodeButton& row, size_t index) {
    if (index >= nodeEntries_.size() || !nodeEntries_[index].node) return;
    const NodeEntry& entry = nodeEntries_[index];
    row.Initialise(entry.type, *entry.node, entry.isCoreNode, GuideAssemblyNode::Of(entry.node));
  };
  newGroupRows_.Initialise(this, *newGroupNodeListScrollRect_, nodeButtonPrefab_, kNodeRowHeight, fill);
  editGroupRows_.Initialise(this, *editGroupNodeListScrollRect_, nodeButtonPrefab_, kNodeRowHeight, fill);
}

// Showing the panel -----------------------------------------------------------------------------------

void GroupsPanel::SetPanelActiveState(bool active) {
  // Hiding leaves the view first, which ends a multi-select and can give grab mode back. Showing
  // does nothing while no assembly is displayed.
  if (!active) {
    LeaveView();
    Owner().SetActive(false);
  } else if (GuideAssembly* assembly = InfoPanel().CurrentlyDisplayedAssembly()) {
    SetPanelActiveState(true, assembly);
  }
}

void GroupsPanel::SetPanelActiveState(bool active, GuideAssembly* assembly) {
  // Switching off and a missing assembly both lead to the main panel here, so a caller may pass on
  // a null assembly.
  if (!active || !assembly)
    return Owner().GetInParents<AuthorMenuTabbedPanelManager>(Reach::InactiveToo)->ShowMainPanel();
  activeAssembly_ = assembly;
  Owner().SetActive(true);
  // Opening always starts at the listing. A caller that wants another view calls SetActivePanel()
  // afterwards.
  SetActivePanel(PanelType::GroupsListing);
}

// Only stores the assembly. The rows on show stay until a view is filled again.
void GroupsPanel::SetActiveAssembly(GuideAssembly* assembly) {
  activeAssembly_ = assembly;
}

void GroupsPanel::ShowGroupsPanel() {
  if (activeAssembly_) SetPanelActiveState(true, activeAssembly_);
}

// The node serves only to find the assembly; the view then adds the node that the info panel
// displays. If that one can't join a group, the listing stays.
void GroupsPanel::ShowAddNodeToGroupPanel(CADNode& node) {
  SetPanelActiveState(true, AssemblyMethods::GuideAssemblyOf(node));
  SetActivePanel(PanelType::AddToGroup);
}

void GroupsPanel::ShowEditGroupPanel(AssemblyNodeGroup& group) {
  // Set before the view is opened, because EditGroup without an active group falls back to the
  // listing.
  activeGroup_ = &group;
  SetPanelActiveState(true, group.ParentAssembly());
  SetActivePanel(PanelType::EditGroup);
}

void GroupsPanel::NewObjectHighlighted(GuidesObject& guidesObject, CADNode*) {
  if (!Owner().IsActive()) return;
  // Two highlights leave the view alone: a group while one is being created, and the group being
  // edited, which FillEditView() itself has the info panel show. Going to the listing for these
  // would end the author's work in the view.
  const bool isBeingMade = activePanel_ == PanelType::CreateNewGroup && guidesObject.IsGroup();
  const bool isBeingEdited = activePanel_ == PanelType::EditGroup && &guidesObject == activeGroup_.Get();
  if (isBeingMade || isBeingEdited) return;
  activeAssembly_ = AssemblyMethods::GuideAssemblyOf(guidesObject);
  SetActivePanel(PanelType::GroupsListing);
}

void GroupsPanel::RefreshGroupPanel(GuidesObject& highlightedObject, CADNode*) {
  if (!Owner().IsActive()) return;
  GuideAssembly* assembly = AssemblyMethods::GuideAssemblyOf(highlightedObject);
  // Another assembly opens the panel anew at its listing, and no assembly leads to the main panel.
  if (assembly != activeAssembly_.Get()) return SetPanelActiveState(true, assembly);
  if (activePanel_ != PanelType::CreateNewGroup) NameUpdated();
}

// Views -----------------------------------------------------------------------------------------------

void GroupsPanel::LeaveView() {
  if (NodeGroupManager::Instance) Groups().EndMultiSelect();
  // The flag is cleared whatever the other tests say, so grab mode is given back at most once for
  // each time that FillAddToGroupView() took it. It isn't switched on in the middle of a
  // manipulation.
  if (std::exchange(disabledGrabMode_, false) && GuidesGrabBehaviour::Instance &&
      !GuidesManipulationHandler::IsManipulating())
    GuidesGrabBehaviour::Instance->SetGrabModeActive(true);
  activePanel_ = PanelType::GroupsListing;
  nodeEntries_.clear();
  selectedGroupToAddToGroup_ = nullptr;
  deleteConfirmation_->SetActive(false);
}

void GroupsPanel::SetActivePanel(PanelType panel) {
  // The old view is left even when the same one is opened again. Refilling EditGroup thus starts
  // with no entries and no multi-select, and doesn't list the members twice.
  LeaveView();
  if (!activeAssembly_) return;
  // EditGroup needs an active group, and the other views a displayed node that can join one. With
  // the top node displayed, for example, NodeThatCanJoin() is null and a request for AddToGroup
  // becomes the listing. The fill methods rely on this and dereference both unchecked.
  if (panel == PanelType::EditGroup && !activeGroup_) panel = PanelType::GroupsListing;
  if (panel != PanelType::EditGroup && !NodeThatCanJoin()) panel = PanelType::GroupsListing;
  // The view is shown before it is filled, because ShowNodeEntries() chooses its list by
  // activePanel_ and the layout is measured on the way.
  ShowView(panel);
  switch (panel) {
    case PanelType::GroupsListing:
      return FillListing();
    case PanelType::AddToGroup:
      return FillAddToGroupView();
    case PanelType::CreateNewGroup:
      return FillCreateView();
    case PanelType::EditGroup:
      return FillEditView();
  }
}

void GroupsPanel::ShowView(PanelType panel) {
  activePanel_ = panel;
  groupsListingPanel_->SetActive(panel == PanelType::GroupsListing);
  addToGroupPanel_->SetActive(panel == PanelType::AddToGroup);
  createNewGroupPanel_->SetActive(panel == PanelType::CreateNewGroup);
  editGroupPanel_->SetActive(panel == PanelType::EditGroup);
}

// Passes on only the number of entries. The content of a row comes from the fill function set in
// OnWake().
void GroupsPanel::ShowNodeEntries() {
  (activePanel_ == PanelType::EditGroup ? editGroupRows_ : newGroupRows_).SetCount(nodeEntries_.size());
}

void GroupsPanel::RemoveNodeEntry(const CADNode& node) {
  std::erase_if(nodeEntries_, [&](const NodeEntry& entry) { return entry.node.Get() == &node; });
  ShowNodeEntries();
}

void GroupsPanel::ShowNameTaken(const std::string& name) {
  errorPanel_->ShowError("Error", fmt::format("Group name '{}' already exists - try a different name.", name));
}

void GroupsPanel::OnCancelGroupCreationButtonPressed() {
  SetActivePanel(PanelType::GroupsListing);
  InfoPanel().Refresh(false);  // its outline returns
  TooltipHandler::HideTooltip();
}

// The members of a large group join over several frames. If the author has gone on to something else meanwhile, the
// group is finished all the same, and the panel is left alone.
Routine GroupsPanel::JoinPickedNodes(PanelType from) {
  // Held across the co_await, so that the handler this routine began with can be compared with the
  // active one at the end.
  const NodeGroupManager::Handler handler = Groups().ActiveMultiSelectHandler();
  const bool isNew = from == PanelType::CreateNewGroup;
  AssemblyNodeGroup* group = nullptr;
  // The views take no input while the nodes join. They are switched on again after the catch
  // block, so a failure can't leave them locked.
  views_->SetInteractable(false);
  try {
    if (isNew)
      group = co_await Groups().CreateGroupFromMultiSelection(handler);
    else
      group = co_await Groups().AddNodesToExistingGroupFromMultiSelection(handler);
  } catch (const std::exception&) {
    Log::Failure("Adding nodes to a group");
  }
  views_->SetInteractable(true);
  // After an exception the group is still null, and the view stays as it is. The second test
  // relies on the active handler changing when a multi-select ends or another begins.
  if (!group || handler != Groups().ActiveMultiSelectHandler()) co_return;
  activeGroup_ = group;
  SetActivePanel(isNew ? PanelType::GroupsListing : PanelType::EditGroup);
  if (isNew) InfoPanel().ShowInfoForGuidesObject(*group, true);
}

// The listing -----------------------------------------------------------------------------------------

void GroupsPanel::FillListing() {
  // SetActivePanel() has made sure of the assembly before it calls any fill method.
  const auto& groups = activeAssembly_->Groups();
  groupRows_.Show(*groupButtonPrefab_, groupListingScrollRect_->Content()->Owner(), groups.size(),
                  [&](GroupsPanelGroupButton& row, size_t i) { row.Initialise(*groups[i]); });
  noGroupsExistText_->SetActive(groups.empty());
  // Adding needs both a group and a node that can join it, while creating needs only the node.
  // With no groups and such a node displayed, only the create button is enabled.
  addToExistingGroupButton_->SetInteractable(!groups.empty() && NodeThatCanJoin());
  groupListingCreateNewGroupButton_->SetInteractable(NodeThatCanJoin() != nullptr);
}

void GroupsPanel::OnCreateNewGroupButtonPressed() {
  GuidesManipulationHandler::EndManipulation();
  SetActivePanel(PanelType::CreateNewGroup);
}

void GroupsPanel::OnGroupButtonPressed(AssemblyNodeGroup& group) {
  GuidesManipulationHandler::EndManipulation();
  activeGroup_ = &group;
  SetActivePanel(PanelType::EditGroup);
}

// Adding the displayed node to a group ----------------------------------------------------------------

void GroupsPanel::FillAddToGroupView() {
  const GuidesObject& object = *InfoPanel().CurrentlyDisplayedObject();
  // An assembly node goes by its own name. Otherwise the displayed node is a part within an
  // assembly, and its CAD name is used.
  const std::string name = object.IsAssemblyNode() ? object.Name() : NodeThatCanJoin()->CADName();
  addToGroupTextField_->SetText(fmt::format("{} \n\nSelect a group to add this node to.", name));
  const auto& groups = activeAssembly_->Groups();
  addToGroupRows_.Show(*addToGroupPanelButtonPrefab_, addToGroupPanelScrollRect_->Content()->Owner(), groups.size(),
                       [&](AddToGroupPanelGroupButton& row, size_t i) { row.Initialise(*groups[i]); });
  // LeaveView() has cleared the selected group, so the button waits until a row is toggled on.
  addToGroupButton_->SetInteractable(false);
  GuidesGrabBehaviour::Instance->SetGrabModeActive(false);  // the displayed node stays the one to add
  // Tells LeaveView() that grab mode was switched off here and is to be given back.
  disabledGrabMode_ = true;
}

void GroupsPanel::OnAddToGroupPanelGroupButtonToggled(bool isOn, AssemblyNodeGroup& group) {
  // Off events are ignored, so their order doesn't matter. When the author goes from group A to B,
  // A's off may come after B's on, and clearing the selection then would lose B.
  if (!isOn) return;
  selectedGroupToAddToGroup_ = &group;
  addToGroupButton_->SetInteractable(true);
}

void GroupsPanel::OnAddNodeToGroupPressed() {
  // Kept in a local, because leaving the view clears the field and the group is still needed for
  // the last call.
  AssemblyNodeGroup* group = selectedGroupToAddToGroup_;
  if (!group) return Log::Error("No selected group!");
  if (CADNode* node = NodeThatCanJoin())
    group->ParentAssembly()->AddNodeToGroup(AssemblyMethods::DetachNode(*node), group->Name());
  InfoPanel().ShowInfoForGuidesObject(*group, true);  // also refreshes the listing
}

// Creating a group ------------------------------------------------------------------------------------

void GroupsPanel::FillCreateView() {
  InfoPanel().ClearOutlineEffects();
  InfoPanel().RebuildLayout();  // the list makes as many rows as its window is high
  // Emptied before the multi-select begins, because UpdateCreateButton() reads this field whenever
  // a row is added or removed.
  createNewGroupNameInputField_->SetTextQuietly("");
  Groups().BeginMultiSelect(*activeAssembly_, *NodeThatCanJoin());
}

void GroupsPanel::AddNodeToMultiSelectPanel(CADNode& node, bool isCoreNode) {
  nodeEntries_.push_back({&node, NodeButtonType::NewGroupMultiSelect, isCoreNode});
  ShowNodeEntries();
  UpdateCreateButton();
}

void GroupsPanel::RemoveNodeFromMultiSelectPanel(const CADNode& node) {
  RemoveNodeEntry(node);
  UpdateCreateButton();
}

// A group needs at least two nodes and some text as its name. One pick with a name, or two picks
// with an empty field, leave the button disabled.
void GroupsPanel::UpdateCreateButton() {
  const NodeGroupManager::Handler& handler = Groups().ActiveMultiSelectHandler();
  createGroupFromMultiSelectButton_->SetInteractable(handler && handler->SelectedNodes().size() >= 2 &&
                                                     !createNewGroupNameInputField_->Text().empty());
}

void GroupsPanel::OnCreateGroupButtonPressed() {
  if (!Groups().ActiveMultiSelectHandler()) return;
  // The name is tested and stored in the same form, after RemoveWhitespace(), so the name found
  // free is the one the group gets.
  const std::string name = StringExtensions::RemoveWhitespace(createNewGroupNameInputField_->Text());
  if (NodeGroupManager::IsNameTaken(*activeAssembly_, name)) {
    ShowNameTaken(name);
    return createNewGroupNameInputField_->SetText("");
  }
  Groups().ActiveMultiSelectHandler()->SetName(name);
  // Runs on the manager and not on this panel, whose object may be switched off before the nodes
  // have joined.
  Groups().StartRoutine(JoinPickedNodes(PanelType::CreateNewGroup));
}

// Editing a group -------------------------------------------------------------------------------------

void GroupsPanel::FillEditView() {
  // The entries are empty at this point, since LeaveView() has cleared them. The core node is
  // marked by comparing each member with it.
  for (const auto& member : activeGroup_->NodesInGroup())
    nodeEntries_.push_back(
        {member->CADNode(), NodeButtonType::ExistingGroupStandard, member.Get() == activeGroup_->CoreNode()});
  editGroupNameInputField_->SetTextQuietly(activeGroup_->Name());
  InfoPanel().ShowInfoForGuidesObject(*activeGroup_, true);
  // Comes last because it ends in ShowNodeEntries(), which needs the full list of entries.
  SetMultiAddActive(false);
}

void GroupsPanel::SetMultiAddActive(bool active) {
  multiAddButton_->SetActive(!active);
  endMultiAddButton_->SetActive(active);
  multiAddInstructions_->SetActive(active);
  // The instructions can change the room left for the list, so the layout is rebuilt before the
  // rows are counted out.
  InfoPanel().RebuildLayout();
  ShowNodeEntries();
}

void GroupsPanel::OnMultiAddButtonPressed() {
  if (!activeGroup_) return;
  TooltipHandler::HideTooltip();
  GuidesManipulationHandler::EndManipulation();
  // The present members stay listed, but as rows of the multi-select kind. Their core mark isn't
  // carried over.
  for (NodeEntry& entry : nodeEntries_) entry = {entry.node, NodeButtonType::ExistingGroupMultiSelect};
  SetMultiAddActive(true);
  InfoPanel().ClearOutlineEffects();
  // This handler picks the present members without adding rows, which is why their entries are
  // kept above.
  Groups().BeginMultiSelect(*activeGroup_);
}

void GroupsPanel::AddNodeToEditGroupMultiSelectPanel(CADNode& node) {
  nodeEntries_.push_back({&node, NodeButtonType::ExistingGroupMultiSelect});
  ShowNodeEntries();
}

void GroupsPanel::AddNodeToEditGroupPanel(CADNode& node) {
  nodeEntries_.push_back({&node, NodeButtonType::ExistingGroupStandard});
  ShowNodeEntries();
}

void GroupsPanel::RemoveNodeFromEditGroupMultiSelect(const CADNode& node) {
  RemoveNodeEntry(node);
}

void GroupsPanel::OnEndMultiAddToGroupPressed() {
  // Without an active multi-select there is nothing to join, and the press is ignored.
  if (Groups().ActiveMultiSelectHandler()) Groups().StartRoutine(JoinPickedNodes(PanelType::EditGroup));
}

void GroupsPanel::RemoveNodeFromActiveGroup(GuideAssemblyNode& node) {
  if (!node.IsInGroup()) return;
  if (node.Group()->NodesInGroup().size() == 1) return DeleteGroup();
  node.ParentAssembly()->RemoveNodeFromGroup(node, node.Group()->Name());
  // Opening the view again builds the entries anew from the members that remain.
  SetActivePanel(PanelType::EditGroup);
}

void GroupsPanel::DeleteGroup() {
  Log::Error("Handle group deletion here");
}

void GroupsPanel::OnDeleteGroupConfirmed() {
  // Taken first, so the deletion doesn't depend on what the next call does to activeGroup_. The
  // info panel then lets go of its object before the group is deleted.
  AssemblyNodeGroup* group = activeGroup_;
  InfoPanel().SetNoObjectHighlightedPanelActive();
  if (group) AssemblyMethods::DeleteGroup(*group);
}

// An unchanged name isn't a rename and ends here. The new name is copied, because RenameGroup()
// sets the text of the field, to which the reference may belong.
void GroupsPanel::OnGroupNameEdited(const std::string& newName) {
  if (activePanel_ == PanelType::EditGroup && activeGroup_ && newName != activeGroup_->Name())
    RenameGroup(*activeGroup_, std::string(newName));
}

void GroupsPanel::RenameGroup(AssemblyNodeGroup& group, const std::string& newName) {
  if (NodeGroupManager::IsNameTaken(*group.ParentAssembly(), newName, &group)) {
    // A refused name leaves the group as it was, so the field goes back to the name the group
    // still has.
    editGroupNameInputField_->SetTextQuietly(group.Name());
    return ShowNameTaken(newName);
  }
  Groups().RenameGroup(group, newName);
  // Fills the view again, so that the field and the info panel show the group under its new name.
  SetActivePanel(PanelType::EditGroup);
}

}  // namespace brindlow
