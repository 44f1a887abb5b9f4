#pragma once

#include <cmath>

#include "engine/math/Types.h"

namespace brindlow {

// The nearest whole multiple of the increment, halves to the even one. An increment of 0 or less snaps nothing.
inline float SnapToIncrement(float value, float increment) {
  return increment > 0 ? static_cast<float>(increment * std::nearbyint(static_cast<double>(value) / increment)) : value;
}

inline engine::Vec3 SnapToIncrement(engine::Vec3 point, float increment) {
  return {SnapToIncrement(point.x, increment), SnapToIncrement(point.y, increment),
          SnapToIncrement(point.z, increment)};
}

}  // namespace brindlow
