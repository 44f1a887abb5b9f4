#pragma once

#include "engine/math/Types.h"

namespace engine {

// What the main camera draws into: the window, or one eye of the headset.
struct Screen {
  static inline Int2 Size{0};  // pixels, as of the last frame
};

}  // namespace engine
