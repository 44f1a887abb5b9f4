#pragma once

#include <vector>

#include "guides/author/controls/AuthorPanelSelectable.h"
#include "guides/objects/ShapeType.h"

namespace brindlow {

class CADNode;
class GuidesObject;

// A control that is shown for some kinds of shape only.
class AuthorPanelShapeSelectable : public AuthorPanelSelectable {
  RECORD(AuthorPanelShapeSelectable);

 public:
  void SetVisibilityState(GuidesObject& guidesObject, CADNode* cadNode) override;

 private:
  std::vector<ShapeType> shapes_;
};

}  // namespace brindlow
