#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "guides/author/controls/IAuthorPanelElement.h"

namespace brindlow {

class CADNode;
class GuidesObject;

// A group of controls with its caption: shown while at least one of the controls is.
class AuthorPanelArea : public engine::Component, public IAuthorPanelElement {
  RECORD(AuthorPanelArea);

 public:
  bool IsVisible() const { return Owner().IsActive(); }
  void SetAreaActiveState(bool active) { Owner().SetActive(active); }

  void NewObjectHighlighted(GuidesObject&, CADNode*) override {}
  void LateNewObjectHighlighted(GuidesObject& guidesObject, CADNode* cadNode) override;
};

}  // namespace brindlow
