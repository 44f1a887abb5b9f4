#pragma once

#include <string>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/FieldType.h"
#include "engine/data/Record.h"
#include "guides/author/controls/IAuthorPanelElement.h"
#include "guides/objects/GuidesObject.h"

namespace brindlow {

class CADNode;

// On a control of the info panel: binds it by name to a verb of AuthorMenuButtonHandlers, and shows and enables it for
// the kinds of object that it serves.
//
//   <AuthorPanelSelectable method="OnDetachNodePressed" visibleFor="Assembly"/>
class AuthorPanelSelectable : public engine::Component, public IAuthorPanelElement {
  RECORD(AuthorPanelSelectable);

 public:
  enum class SelectableType { Button, Toggle, Slider, Misc };  // the last two are not bound

  SelectableType Type() const { return type_; }
  bool IsVisible() const { return Owner().IsActive(); }

  void NewObjectHighlighted(GuidesObject& guidesObject, CADNode* cadNode) override;
  void LateNewObjectHighlighted(GuidesObject&, CADNode*) override {}
  virtual void SetVisibilityState(GuidesObject& guidesObject, CADNode* cadNode);
  void SetInteractabilityState(GuidesObject& guidesObject, CADNode* cadNode);

  virtual void OnClick() { Invoke(nullptr, nullptr); }
  void OnToggled(bool isOn) { Invoke(isOn); }

 protected:
  void OnWake() override;
  void SetInteractable(bool isInteractable);
  template <class Argument>
  void Invoke(const Argument& argument) {
    Invoke(&engine::detail::kFieldType<Argument>, &argument);
  }

 private:
  void Invoke(const engine::FieldType* argumentType, const void* argument);

  SelectableType type_ = SelectableType::Button;
  std::vector<GuideObjectType> visibleFor_, interactableFor_;  // empty: it is left as it is
  std::string method_;
};
ENUM_NAMES(AuthorPanelSelectable::SelectableType, Button, Toggle, Slider, Misc)

}  // namespace brindlow
