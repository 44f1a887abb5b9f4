/*
 * Applies an author's edits to a shape. The cycling commands read the current setting, set the one
 * after it and then announce the change through GuideObjectEvents, while the label and colour
 * commands only call the shape itself.
 */
#include "guides/objects/ShapeMethods.h"

#include "guides/objects/AreaShape.h"
#include "guides/objects/ArrowShape.h"
#include "guides/objects/GuideObjectEvents.h"
#include "guides/objects/HandShape.h"
#include "shell/ListExtensions.h"

namespace brindlow::ShapeMethods {

using EnumExtensions::NextEnumValue;

void AddShapeLabel(GuideShape& shape, const std::string& text) {
  shape.SetLabelText(text);
  shape.SetLabelActiveState(!text.empty(), text);
}

void RemoveShapeLabel(GuideShape& shape) {
  // The empty text makes AddShapeLabel clear the label and also switch it off.
  AddShapeLabel(shape, {});
}

void CycleShapeAnimation(GuideShape& shape) {
  shape.SetAnimation(NextEnumValue(shape.CurrentAnimation()));
  GuideObjectEvents::Changed(shape);
}

void CycleArrowCurvature(ArrowShape& arrow) {
  arrow.SetArrowCurvature(NextEnumValue(arrow.CurrentCurvature()));
  GuideObjectEvents::Changed(arrow);
}

void CycleHandSetting(HandShape& hand) {
  hand.SetHandShape(NextEnumValue(hand.HandType()));
  GuideObjectEvents::Changed(hand);
}

void SetShapeColor(AreaShape& area, const engine::Color& color) {
  area.SetColor(color);
}

}  // namespace brindlow::ShapeMethods
