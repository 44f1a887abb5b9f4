#pragma once

#include <cmath>

#include "engine/math/Types.h"

namespace engine {

// False when a coordinate is infinite or NaN, as one from a file or a peer may be.
inline bool IsFinite(Vec3 vector) {
  return std::isfinite(vector.x) && std::isfinite(vector.y) && std::isfinite(vector.z);
}

}  // namespace engine
