/*
 * Shows one node of a group that is being made or edited, and takes it out again when its delete
 * button is pressed. The row's type, set by Initialise, selects the path: a real member leaves
 * through the groups panel, a picked node through the active multi-select handler. Rows of real
 * members also colour the node's outline in the model while pointed at.
 */
#include "guides/author/groups/GroupsPanelNodeButton.h"

#include "engine/data/Fields.h"
#include "engine/ui/UiText.h"
#include "guides/author/groups/GroupMultiSelectHandler.h"
#include "guides/author/groups/NodeGroupManager.h"
#include "guides/model/GuidesSettings.h"
#include "guides/objects/GuideAssemblyNode.h"
#include "model/outline/ActiveOutlineEffects.h"
#include "model/tree/CADNode.h"

using namespace engine;

namespace brindlow {

COMPONENT(GroupsPanelNodeButton, FIELD(nodeNameText_).Required(), FIELD(deleteButton_).Required(),
          METHOD(OnDeleteButtonPressed))

using enum GroupsPanel::NodeButtonType;

void GroupsPanelNodeButton::Initialise(GroupsPanel::NodeButtonType type, brindlow::CADNode& cadNode, bool isCoreNode,
                                       GuideAssemblyNode* guideNode) {
  buttonType_ = type;
  node_ = &cadNode;
  guideNode_ = guideNode;
  // A node with a guide object goes by that object's name, which the user can change; one without
  // has just its CAD name.
  const std::string name = guideNode ? guideNode->Name() : cadNode.CADName();
  Owner().SetName("Member " + name);
  nodeNameText_->SetText(name);
  deleteButton_->SetActive(!isCoreNode);
}

void GroupsPanelNodeButton::OnDeleteButtonPressed() {
  const NodeGroupManager& groups = *NodeGroupManager::Instance;
  // Held as a copy, so the handler lives to the end of this call even if the multi-select ends
  // during it.
  const NodeGroupManager::Handler handler = groups.ActiveMultiSelectHandler();
  if (buttonType_ == ExistingGroupStandard) {
    if (guideNode_) groups.GroupsPanel()->RemoveNodeFromActiveGroup(*guideNode_);
  } else if (handler && node_) {
    if (buttonType_ == NewGroupMultiSelect)
      handler->RemoveNodeFromGroupCreationPanel(*node_);
    else
      handler->RemoveNodeFromEditGroupPanel(*node_);
  }
}

void GroupsPanelNodeButton::OnPointerEnter(const PointerEvent&) {
  ColourOutline({1, 0, 0, 1});
}

void GroupsPanelNodeButton::OnPointerExit(const PointerEvent&) {
  // Back to the colour that the info panel gives to members of a displayed group.
  ColourOutline(GuidesSettings::Instance->HighlightedGroupColor());
}

void GroupsPanelNodeButton::ColourOutline(const Color& colour) {
  // Picked nodes are left alone, as the multi-select handler looks after their highlights.
  if (buttonType_ == ExistingGroupStandard && node_) ActiveOutlineEffects::UpdateColor(node_, colour);
}

}  // namespace brindlow
