#pragma once

#include "engine/math/Types.h"

namespace engine {
class UiGraphic;
}  // namespace engine

namespace brindlow {

// Gives a picture in a <GuidePanel> one canvas unit for each of its pixels, and the panel the width for that, or at
// least `leastWidth`. One of more than 1,280 pixels either way is shrunk: a photograph would be metres wide.
void FitMediaFrame(engine::UiGraphic& picture, engine::Vec2 pixels, float leastWidth);

}  // namespace brindlow
