#pragma once

#include "engine/render/Image.h"

namespace engine {

class Canvas;

// Draws the canvas as seen straight from the front, `pixelsPerUnit` wide for each unit, with all its
// texts. Empty, and a message in the log, without a renderer; that needs no display.
Image TakeCanvasPicture(Canvas& canvas, float pixelsPerUnit = 1, float margin = 40);

}  // namespace engine
