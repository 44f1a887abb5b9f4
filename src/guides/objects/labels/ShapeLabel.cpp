/*
 * Ties a label to a shape: text and line point are taken once at the start, while visibility and
 * opacity are read again on each update.
 */
#include "guides/objects/labels/ShapeLabel.h"

#include "engine/data/Fields.h"
#include "engine/ui/Canvas.h"
#include "guides/objects/GuideShape.h"
#include "guides/objects/ShapesManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(ShapeLabel, BASE(BaseLabel))

void ShapeLabel::Initialise(GuideShape& parentShape) {
  type_ = LabelType::Shape;
  pairedShape_ = &parentShape;
  SetText(parentShape.Label());
  SceneObject& placed = *parentShape.ActiveTransform();
  const Bounds bounds = parentShape.Bounds();
  // Empty bounds have no useful centre, so the placed object's position stands in. The point is
  // fastened to the first child, if there is one, and so moves with that child.
  SetLabelPoints(bounds.IsEmpty() ? placed.Position() : bounds.Centre(),
                 placed.ChildCount() > 0 ? *placed.Child(0) : placed, bounds);
}

GuideShape* ShapeLabel::PairedShape() const {
  return pairedShape_;
}

bool ShapeLabel::IsObjectShown() const {
  return pairedShape_ && pairedShape_->IsCurrentlyActive() && pairedShape_->Owner().IsActiveInHierarchy();
}

void ShapeLabel::OnUpdate() {
  BaseLabel::OnUpdate();
  const ShapesManager* shapes = ShapesManager::Instance;
  // With no shapes manager there is no fade to follow, and the label is opaque.
  canvas_->Get<CanvasGroup>()->SetAlpha(shapes ? shapes->FadeProgress() : 1);
}

}  // namespace brindlow
