#pragma once

#include <cmath>

namespace brindlow {

// How far a thumbstick is pushed beyond its dead zone along one axis; 0 when it is pushed mainly along the other.
inline float StickLean(float axis, float other) {
  constexpr float kDeadZone = 0.1f;
  return std::abs(axis) > std::abs(other) + kDeadZone ? axis - std::copysign(kDeadZone, axis) : 0;
}

}  // namespace brindlow
