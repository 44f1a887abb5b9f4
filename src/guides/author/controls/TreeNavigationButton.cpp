/*
 * Enables a button for one direction of the node tree while a neighbour lies that way, and hands a
 * click on as that direction's command. Each new highlight works the state out again from the node
 * that a walk would start at; with no such node the button is disabled.
 */
#include "guides/author/controls/TreeNavigationButton.h"

#include "engine/data/Fields.h"
#include "engine/ui/Button.h"
#include "guides/author/commands/AssemblyMethods.h"
#include "guides/objects/GuidesObject.h"
#include "model/tree/CADNode.h"

using namespace engine;

namespace brindlow {

COMPONENT(TreeNavigationButton, BASE(AuthorPanelSelectable), FIELD(navigationButtonType_))

void TreeNavigationButton::NewObjectHighlighted(GuidesObject& guidesObject, CADNode* cadNode) {
  AuthorPanelSelectable::NewObjectHighlighted(guidesObject, cadNode);
  const CADNode* node = AssemblyMethods::NodeToWalkFrom(guidesObject, cadNode);
  SetInteractable(node && HasNeighbour(*node));
}

void TreeNavigationButton::OnClick() {
  Invoke(navigationButtonType_);
}

// A node that comes back as its own sibling doesn't count, so Left and Right stay disabled for it.
// Top shares the test of Up.
bool TreeNavigationButton::HasNeighbour(const CADNode& node) const {
  switch (navigationButtonType_) {
    case ButtonType::Top:
    case ButtonType::Up:
      return node.Parent();
    case ButtonType::Left:
      return node.PreviousSibling() && node.PreviousSibling() != &node;
    case ButtonType::Down:
      return !node.Children().empty();
    case ButtonType::Right:
      return node.NextSibling() && node.NextSibling() != &node;
  }
  return false;
}

}  // namespace brindlow
