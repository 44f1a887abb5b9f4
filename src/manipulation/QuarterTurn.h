#pragma once

#include "engine/math/Math.h"

namespace brindlow {

// A turn by 90 degrees that is animated over several frames.
struct QuarterTurn {
  engine::Quat from, to;
  float progress = 0;  // 1: complete

  // Adds to the progress, and gives the rotation that is reached by it.
  engine::Quat Advance(float share) {
    progress += share;
    return engine::Lerp(from, to, progress);
  }

  bool IsComplete() const { return progress >= 1; }
};

}  // namespace brindlow
