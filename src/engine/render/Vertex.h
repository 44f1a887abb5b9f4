#pragma once

#include <cstdint>

#include "engine/math/Types.h"
#include "engine/render/Color32.h"

namespace engine {

// A direction in 32 bits, ten for each axis.
struct PackedDirection {
  uint32_t bits = 0;
  friend bool operator==(PackedDirection, PackedDirection) = default;
};
PackedDirection PackDirection(Vec3 direction, float sign = 1);  // of length 1 or zero
Vec3 UnpackDirection(PackedDirection packed);

// What every mesh is made of, on the processor and the graphics card alike.
struct Vertex {
  Vec3 position{0};
  PackedDirection normal;
  PackedDirection tangent;  // of growing u; its sign turns the bitangent. Zero: the renderer makes one up.
  Vec2 uv{0};               // v = 0 is the bottom of a picture
  Color32 color;
};
static_assert(sizeof(Vertex) == 32);

}  // namespace engine
