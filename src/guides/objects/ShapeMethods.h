#pragma once

#include <string>

#include "engine/math/Types.h"

namespace brindlow {

class AreaShape;
class ArrowShape;
class GuideShape;
class HandShape;

// An author's commands on a shape. Those that cycle go on to the next value, and from the last to the first.
namespace ShapeMethods {

void AddShapeLabel(GuideShape& shape, const std::string& text);
void RemoveShapeLabel(GuideShape& shape);
void CycleShapeAnimation(GuideShape& shape);
void CycleArrowCurvature(ArrowShape& arrow);
void CycleHandSetting(HandShape& hand);
void SetShapeColor(AreaShape& area, const engine::Color& color);

}  // namespace ShapeMethods
}  // namespace brindlow
