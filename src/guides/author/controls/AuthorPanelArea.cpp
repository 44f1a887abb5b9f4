/*
 * Shows or hides the area in the late pass, when its controls have set their own visibility for
 * the new object; in the first pass it could still see their state for the previous one.
 */
#include "guides/author/controls/AuthorPanelArea.h"

#include "engine/data/Fields.h"
#include "guides/author/controls/AuthorPanelSelectable.h"
#include "guides/objects/GuidesObject.h"
#include "model/tree/CADNode.h"

using namespace engine;

namespace brindlow {

COMPONENT(AuthorPanelArea)

void AuthorPanelArea::LateNewObjectHighlighted(GuidesObject&, CADNode*) {
  // Searches inactive objects as well, so that controls in a hidden area are still considered.
  SetAreaActiveState(Owner().EachBelow<AuthorPanelSelectable>(
      Reach::InactiveToo, [](const AuthorPanelSelectable* control) { return control->IsVisible(); }));
}

}  // namespace brindlow
