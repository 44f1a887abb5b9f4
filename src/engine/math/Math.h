// Rotations, tolerances, interpolation and smoothing. Angles are in degrees.
#pragma once

#include "engine/math/Types.h"

namespace engine {

// Rotations -----------------------------------------------------------------------------------

Quat FromAngles(Vec3 degrees);  // turned about z first, then x, then y
Vec3 ToAngles(Quat rotation);   // each in [0, 360)
Quat AngleAxis(float degrees, Vec3 axis);
Quat LookRotation(Vec3 forward, Vec3 up = kUp);  // no rotation for a zero vector
Quat FromTo(Vec3 from, Vec3 to);                 // the shortest turn
Quat Normalized(Quat rotation);                  // no rotation for a zero one

}  // namespace engine
