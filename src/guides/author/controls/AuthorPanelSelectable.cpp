/*
 * Connects a control to a handler method that is named in data, and adapts the control to the
 * object being shown. Waking subscribes to the button or toggle; its event then goes through
 * Invoke, which looks the name up, checks the argument type and calls the handler component above.
 * Separately, each newly highlighted object sets whether the control is shown and whether it can
 * be used.
 */
#include "guides/author/controls/AuthorPanelSelectable.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Toggle.h"
#include "guides/author/controls/AuthorMenuButtonHandlers.h"
#include "model/tree/CADNode.h"
#include "ui/feedback/ButtonBehaviour.h"

using namespace engine;

namespace brindlow {

COMPONENT(AuthorPanelSelectable, FIELD(type_), FIELD(visibleFor_), FIELD(interactableFor_), FIELD(method_))

namespace {

// An empty list admits nothing, so the callers test for one first.
bool Admits(const std::vector<GuideObjectType>& kinds, const GuidesObject& object) {
  return std::ranges::any_of(
      kinds, [&](GuideObjectType kind) { return kind == GuideObjectType::All || kind == object.ObjectType(); });
}

}  // namespace

// The declared type must match the component that is there: a toggle declared as a button gets no
// binding and logs an error. Slider and Misc pass without one.
void AuthorPanelSelectable::OnWake() {
  if (auto* button = Owner().Get<Button>(); button && type_ == SelectableType::Button)
    button->Clicked.Add(this, &AuthorPanelSelectable::OnClick);
  else if (auto* toggle = Owner().Get<Toggle>(); toggle && type_ == SelectableType::Toggle)
    toggle->Changed.Add(this, &AuthorPanelSelectable::OnToggled);
  else if (type_ == SelectableType::Button || type_ == SelectableType::Toggle)
    Log::Error("{} has no control to bind {} to", Owner().Name(), method_);
}

// A click passes a null type and a toggle passes bool, which must equal the method's own. A button
// can thus name OnDetachNodePressed, but with OnVisibilityToggled it logs an error and calls
// nothing.
void AuthorPanelSelectable::Invoke(const FieldType* argumentType, const void* argument) {
  const Field* verb = AuthorMenuButtonHandlers::kClass.Find(method_);
  if (!verb || verb->type->kind != FieldKind::Method || verb->type->element != argumentType)
    return Log::Error("{} names the verb {}, which is unknown or takes another value", Owner().Name(), method_);
  // The handlers are looked for among the parents on each call, inactive ones included.
  verb->type->Ops<MethodOps>().call(Owner().GetInParents<AuthorMenuButtonHandlers>(Reach::InactiveToo), argument);
}

void AuthorPanelSelectable::NewObjectHighlighted(GuidesObject& guidesObject, CADNode* cadNode) {
  SetVisibilityState(guidesObject, cadNode);
  SetInteractabilityState(guidesObject, cadNode);
}

void AuthorPanelSelectable::SetVisibilityState(GuidesObject& guidesObject, CADNode*) {
  if (!visibleFor_.empty()) Owner().SetActive(Admits(visibleFor_, guidesObject));
}

void AuthorPanelSelectable::SetInteractabilityState(GuidesObject& guidesObject, CADNode*) {
  if (!interactableFor_.empty()) SetInteractable(Admits(interactableFor_, guidesObject));
}

// A ButtonBehaviour takes precedence, and the plain Selectable beside it is then not touched from
// here.
void AuthorPanelSelectable::SetInteractable(bool isInteractable) {
  if (auto* behaviour = Owner().Get<ButtonBehaviour>())
    behaviour->SetInteractable(isInteractable);
  else if (auto* selectable = Owner().Get<Selectable>())
    selectable->SetInteractable(isInteractable);
}

}  // namespace brindlow
