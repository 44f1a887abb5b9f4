#pragma once

#include <cstdint>

#include "engine/math/Types.h"

namespace engine {

// What a plane of the real room is. Flags: a plane may be several things.
enum class PlaneClassification : uint32_t { Other = 1, Wall = 2, Floor = 4, Ceiling = 8, Table = 16 };
using PlaneClassifications = uint32_t;
constexpr PlaneClassifications FlagOf(PlaneClassification classification) {
  return static_cast<PlaneClassifications>(classification);
}

// A flat surface that the headset has found: a rectangle around the pose, in its xy plane, facing -z.
struct RoomPlane {
  uint64_t id = 0;   // stays the same while the plane is known
  Vec3 position{0};  // in the tracking space
  Quat rotation = kNoRotation;
  Vec2 size{0};
  PlaneClassifications classifications = 0;

  friend bool operator==(const RoomPlane&, const RoomPlane&) = default;
};

}  // namespace engine
