#pragma once

#include "engine/data/Record.h"
#include "engine/math/Types.h"

namespace brindlow {

// The colours of the interaction menu's cells.
struct ColorPalette {
  RECORD(ColorPalette);
  engine::Color QuickSelectBackgroundColor{0.5f, 0.5f, 0.5f, 1};
  engine::Color BackgroundColor{0.5f, 0.5f, 0.5f, 1};
  engine::Color IconColor{1, 1, 1, 1};
  engine::Color HighlightPositive{0, 1, 1, 1};
  engine::Color HighlightNegative{1, 0, 0, 1};
};

}  // namespace brindlow
