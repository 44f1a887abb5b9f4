#pragma once

namespace brindlow {

class CADNode;
class GuidesObject;

// A part of the info panel that follows the highlighted object. All elements get the first call before any gets the
// second. The node is that of an assembly node, or the chosen part of an assembly; otherwise none.
class IAuthorPanelElement {
 public:
  virtual ~IAuthorPanelElement() = default;
  virtual void NewObjectHighlighted(GuidesObject& guidesObject, CADNode* cadNode) = 0;
  virtual void LateNewObjectHighlighted(GuidesObject& guidesObject, CADNode* cadNode) = 0;
};

}  // namespace brindlow
