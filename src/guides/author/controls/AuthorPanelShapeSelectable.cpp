/*
 * Replaces the base's visibility rule: the control is shown for a shape whose type is listed and
 * hidden for everything else. An empty list therefore hides it, where the base would leave it as
 * it is.
 */
#include "guides/author/controls/AuthorPanelShapeSelectable.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "guides/objects/GuideShape.h"
#include "guides/objects/GuidesObject.h"
#include "model/tree/CADNode.h"

using namespace engine;

namespace brindlow {

COMPONENT(AuthorPanelShapeSelectable, BASE(AuthorPanelSelectable), FIELD(shapes_))

void AuthorPanelShapeSelectable::SetVisibilityState(GuidesObject& guidesObject, CADNode*) {
  const auto* shape = dynamic_cast<GuideShape*>(&guidesObject);
  Owner().SetActive(shape && std::ranges::count(shapes_, shape->Type()) > 0);
}

}  // namespace brindlow
