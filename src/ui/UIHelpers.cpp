/*
 * Small helpers that recombine a colour with another alpha and measure how high a rectangle
 * reaches in the world.
 */
#include "ui/UIHelpers.h"

#include "engine/ui/RectTransform.h"

using namespace engine;

namespace brindlow::UIHelpers {

Color GetColorWithUnchangedAlpha(const Color& currentColor, const Color& targetColor) {
  return {targetColor.r, targetColor.g, targetColor.b, currentColor.a};
}

Color GetColorWithAlpha(const Color& color, float alpha) {
  return {color.r, color.g, color.b, alpha};
}

void GetWorldSpaceYPosExtremes(const RectTransform* rt, float& minYHeight, float& maxYHeight) {
  minYHeight = maxYHeight = 0;
  if (!rt) return;
  const auto corners = rt->WorldCorners();
  // Checks all corners, because in a rotated rectangle any of them can be the lowest or highest.
  const auto [lowest, highest] = std::ranges::minmax(corners, {}, &Vec3::y);
  minYHeight = lowest.y;
  maxYHeight = highest.y;
}

}  // namespace brindlow::UIHelpers
