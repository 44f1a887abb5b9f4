#pragma once

#include <vector>

#include "engine/math/Types.h"

namespace engine::studio {

inline constexpr int kSize = 128;  // pixels of a side's edge
inline constexpr int kLevels = 7;  // from mirrors to the dullest surfaces

// One face of the environment map at a mipmap level, RGBA: a bright hall with lamps under its ceiling.
std::vector<Vec4> PaintSide(int side, int level);

// Of a place on a side, both coordinates -1..1.
Vec3 DirectionOn(int side, Vec2 place);

}  // namespace engine::studio
