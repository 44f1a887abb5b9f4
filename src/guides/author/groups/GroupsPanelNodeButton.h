#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/math/Types.h"
#include "engine/ui/PointerEvent.h"
#include "guides/author/groups/GroupsPanel.h"

namespace engine {
class UiText;
}

namespace brindlow {

class CADNode;
class GuideAssemblyNode;

// A node in the list of a group that is being made or edited.
class GroupsPanelNodeButton : public engine::Component,
                              public engine::IPointerEnterHandler,
                              public engine::IPointerExitHandler {
  RECORD(GroupsPanelNodeButton);

 public:
  void Initialise(GroupsPanel::NodeButtonType type, brindlow::CADNode& cadNode, bool isCoreNode,
                  GuideAssemblyNode* guideNode);
  brindlow::CADNode* CADNode() const { return node_; }
  void OnDeleteButtonPressed();  // drops a picked node, or takes a member out of its group

  // A member's outline is red while its row is pointed at.
  void OnPointerEnter(const engine::PointerEvent& event) override;
  void OnPointerExit(const engine::PointerEvent& event) override;

 private:
  void ColourOutline(const engine::Color& colour);

  engine::Ref<engine::UiText> nodeNameText_;
  engine::Ref<engine::SceneObject> deleteButton_;
  engine::Ref<brindlow::CADNode> node_;
  engine::Ref<GuideAssemblyNode> guideNode_;
  GroupsPanel::NodeButtonType buttonType_{};
};

}  // namespace brindlow
