#pragma once

#include "guides/author/controls/AuthorPanelSelectable.h"

namespace brindlow {

class CADNode;
class GuidesObject;

// Walks to a neighbour in the product structure, and is enabled while there is one.
class TreeNavigationButton : public AuthorPanelSelectable {
  RECORD(TreeNavigationButton);

 public:
  enum class ButtonType { Top, Up, Left, Down, Right };

  void NewObjectHighlighted(GuidesObject& guidesObject, CADNode* cadNode) override;
  void OnClick() override;

  // No caller yet.
  ButtonType NavigationButtonType() const { return navigationButtonType_; }

 private:
  bool HasNeighbour(const CADNode& node) const;

  ButtonType navigationButtonType_ = ButtonType::Top;
};
ENUM_NAMES(TreeNavigationButton::ButtonType, Top, Up, Left, Down, Right)

}  // namespace brindlow
