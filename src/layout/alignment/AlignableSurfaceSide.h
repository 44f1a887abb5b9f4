#pragma once

#include <array>

#include "engine/math/Types.h"

namespace brindlow {

// A face of a model's box. The snapping plane PosX lies on the face at +x and looks outwards. The alignment surface
// PosX looks the same way, so it lies on the face at -x and looks into the box.
enum class AlignableSurfaceSide { PosX, NegX, PosY, NegY, PosZ, NegZ };
// The face that a ruler measures from, in the same order.
enum class AlignmentDirection { Right, Left, Top, Bottom, Front, Back, None };

inline constexpr int kSideCount = 6;
using AlignedSides = std::array<bool, kSideCount>;  // the faces that rest against another surface

struct RayStruct {
  engine::Vec3 Position{0}, Direction{0};  // in the world
};
using FaceRays = std::array<RayStruct, kSideCount>;

constexpr int AxisOfSide(int side) {
  return side / 2;
}

inline engine::Vec3 DirectionOfSide(int side) {
  engine::Vec3 direction(0);
  direction[AxisOfSide(side)] = side % 2 == 0 ? 1 : -1;
  return direction;
}

}  // namespace brindlow
