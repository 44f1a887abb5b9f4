/*
 * Declares the tab in which a user browses the groups of an assembly, adds the displayed node to
 * one, or makes and edits one. AuthorMenuInfoPanel tells it what is displayed and when to leave
 * its view, while its rows and the multi-select handler call back into it with presses and picked
 * nodes. A change of view goes through SetActivePanel, and activePanel_ holds the current one. The
 * create view and the edit view share nodeEntries_, so that list has to belong to one of them at a
 * time.
 */
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/core/Routine.h"
#include "guides/author/controls/IAuthorPanelElement.h"
#include "guides/author/groups/AddToGroupPanelGroupButton.h"
#include "guides/author/groups/GroupsPanelGroupButton.h"
#include "ui/lists/RowList.h"
#include "ui/lists/RowWindow.h"
#include "ui/widgets/PanelTabs.h"

namespace engine {
class CanvasGroup;
class InputField;
class SceneObject;
class ScrollView;
class Template;
class UiText;
}  // namespace engine

namespace brindlow {

class AssemblyNodeGroup;
class ButtonBehaviour;
class CADNode;
class ErrorPanelViewModel;
class GroupsPanelNodeButton;
class GuideAssembly;
class GuideAssemblyNode;
class GuidesObject;

// The tab with the groups of the displayed object's assembly. It has four views, of which it shows one.
class GroupsPanel : public TabbedPanel, public IAuthorPanelElement {
  RECORD(GroupsPanel);

 public:
  enum class PanelType { GroupsListing, AddToGroup, CreateNewGroup, EditGroup };
  // Decides what a row's delete button does. ExistingGroupStandard rows hold real members and end
  // in RemoveNodeFromActiveGroup; the two multi-select kinds hold picks that have not joined yet,
  // and go back through the active handler.
  enum class NodeButtonType { NewGroupMultiSelect, ExistingGroupMultiSelect, ExistingGroupStandard };

  std::string PanelName() const override { return "Groups"; }
  void SetPanelActiveState(bool active) override;
  void SetPanelActiveState(bool active, GuideAssembly* assembly);  // off goes back to the main tab
  void NewObjectHighlighted(GuidesObject& guidesObject, CADNode* cadNode) override;
  // Nothing to do in the second pass, which comes after every element and the tab manager have had
  // the new object.
  void LateNewObjectHighlighted(GuidesObject&, CADNode*) override {}
  // AuthorMenuInfoPanel::UpdateName calls this after refreshing itself, also when a group's new
  // name was refused, so the object may still have its old name.
  void RefreshGroupPanel(GuidesObject& highlightedObject, CADNode* highlightedNode);  // after it was renamed

  // Passes the current view back to SetActivePanel, so that the user stays where they are.
  void NameUpdated() { SetActivePanel(activePanel_); }
  // Called whenever the info panel is hidden or has nothing to display, so it has to cope with
  // there being no multi-select to end.
  void LeaveView();  // ends a multi-select and gives the trigger back; the listing comes next

  // From the multi-select handler.
  void AddNodeToMultiSelectPanel(CADNode& node, bool isCoreNode);
  // The edit view has its own pair of add and remove calls, because picks for an existing group
  // and picks for a new one end up in different lists.
  void AddNodeToEditGroupMultiSelectPanel(CADNode& node);
  void RemoveNodeFromMultiSelectPanel(const CADNode& node);
  void RemoveNodeFromEditGroupMultiSelect(const CADNode& node);

  // The listing.
  void OnCreateNewGroupButtonPressed();
  void OnAddToExistingGroupPressed() { SetActivePanel(PanelType::AddToGroup); }
  void OnGroupButtonPressed(AssemblyNodeGroup& group);
  // Adding the displayed node to a group.
  void OnAddToGroupPanelGroupButtonToggled(bool isOn, AssemblyNodeGroup& group);
  void OnAddNodeToGroupPressed();
  // Creating a group.
  void OnCreateGroupPanelGroupNameInputFieldChanged(const std::string&) { UpdateCreateButton(); }
  void OnCreateGroupButtonPressed();
  // The edit view's cancel button lands here too, so a change has to suit both views.
  void OnCancelGroupCreationButtonPressed();
  // Editing one.
  void OnCancelEditGroupButtonPressed() { OnCancelGroupCreationButtonPressed(); }
  void OnMultiAddButtonPressed();
  void OnEndMultiAddToGroupPressed();
  void OnDeleteGroupConfirmed();
  void OnGroupNameEdited(const std::string& newName);
  void RenameGroup(AssemblyNodeGroup& group, const std::string& newName);
  // Comes from the delete button of an ExistingGroupStandard row, which has checked that its guide
  // node still exists.
  void RemoveNodeFromActiveGroup(GuideAssemblyNode& node);
  void DeleteGroup();  // only logs; OnDeleteGroupConfirmed deletes

  // No caller yet.
  void ShowGroupsPanel();
  void ShowAddNodeToGroupPanel(CADNode& node);
  void ShowEditGroupPanel(AssemblyNodeGroup& group);
  void SetActiveAssembly(GuideAssembly* assembly);
  void AddNodeToEditGroupPanel(CADNode& node);

 protected:
  void OnWake() override;

 private:
  struct NodeEntry {
    engine::Ref<CADNode> node;
    NodeButtonType type;
    // Marks the node that the new group was started from. Its row gets no delete button, so it
    // can't be dropped from the picks there.
    bool isCoreNode = false;
  };

  void SetActivePanel(PanelType panel);
  void ShowView(PanelType panel);
  void FillListing();
  void FillAddToGroupView();
  void FillCreateView();
  void FillEditView();
  void SetMultiAddActive(bool active);
  void ShowNodeEntries();
  void RemoveNodeEntry(const CADNode& node);
  void UpdateCreateButton();
  void ShowNameTaken(const std::string& name);
  // A routine, since NodeGroupManager joins nodes in slices and the user can delete things in
  // between. Its tasks may then give a null group.
  engine::Routine JoinPickedNodes(PanelType from);

  engine::Ref<engine::CanvasGroup> views_;  // takes no clicks while members are joining
  engine::Ref<engine::SceneObject> groupsListingPanel_, addToGroupPanel_, createNewGroupPanel_, editGroupPanel_;
  engine::Ref<engine::SceneObject> noGroupsExistText_, multiAddInstructions_, multiAddButton_, endMultiAddButton_,
      deleteConfirmation_;
  engine::Ref<engine::ScrollView> groupListingScrollRect_, addToGroupPanelScrollRect_, newGroupNodeListScrollRect_,
      editGroupNodeListScrollRect_;
  engine::Ref<ButtonBehaviour> groupListingCreateNewGroupButton_, addToExistingGroupButton_, addToGroupButton_,
      createGroupFromMultiSelectButton_;
  engine::Ref<engine::UiText> addToGroupTextField_;
  engine::Ref<engine::InputField> createNewGroupNameInputField_, editGroupNameInputField_;
  std::shared_ptr<engine::Template> groupButtonPrefab_, nodeButtonPrefab_, addToGroupPanelButtonPrefab_;
  engine::Ref<ErrorPanelViewModel> errorPanel_;

  RowList<GroupsPanelGroupButton> groupRows_;
  RowList<AddToGroupPanelGroupButton> addToGroupRows_;
  RowWindow<GroupsPanelNodeButton> newGroupRows_, editGroupRows_;
  std::vector<NodeEntry> nodeEntries_;  // of the create view or the edit view
  engine::Ref<GuideAssembly> activeAssembly_;
  engine::Ref<AssemblyNodeGroup> activeGroup_, selectedGroupToAddToGroup_;
  // NameUpdated reads this to stay on the same view, so it has to follow each change of view.
  PanelType activePanel_ = PanelType::GroupsListing;
  bool disabledGrabMode_ = false;
};

}  // namespace brindlow
