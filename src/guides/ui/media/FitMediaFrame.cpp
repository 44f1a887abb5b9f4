/*
 * Sets the layout size of a picture and the width of the canvas around it.
 */
#include "guides/ui/media/FitMediaFrame.h"

#include <algorithm>

#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "engine/ui/UiGraphic.h"

using namespace engine;

namespace brindlow {

void FitMediaFrame(UiGraphic& picture, Vec2 pixels, float leastWidth) {
  constexpr float kLongestSide = 1280;
  constexpr float kMargins = 64;
  // The factor never exceeds 1, so small pictures keep their size, while 2560 by 1440 becomes 1280
  // by 720.
  const Vec2 size = pixels * std::min(1.0f, kLongestSide / std::max(pixels.x, pixels.y));
  LayoutElement& room = *picture.Owner().Get<LayoutElement>();
  room.SetMinimum(size);
  room.SetPreferred(size);
  SceneObject& frame = picture.Owner().GetInParents<Canvas>(Reach::InactiveToo)->Owner();
  RectOf(frame).SetSizeAlong(Axis::Horizontal, std::max(size.x, leastWidth) + kMargins);
}

}  // namespace brindlow
