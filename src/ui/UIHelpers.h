#pragma once

#include "engine/math/Types.h"

namespace engine {
class RectTransform;
}

namespace brindlow::UIHelpers {

engine::Color GetColorWithUnchangedAlpha(const engine::Color& currentColor, const engine::Color& targetColor);
engine::Color GetColorWithAlpha(const engine::Color& color, float alpha);

// The lowest and highest corner in the world; both 0 without a rectangle.
void GetWorldSpaceYPosExtremes(const engine::RectTransform* rt, float& minYHeight, float& maxYHeight);

}  // namespace brindlow::UIHelpers
