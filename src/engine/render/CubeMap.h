#pragma once

#include <array>

#include "engine/render/Image.h"

namespace engine {

// The six faces of a cube map, as pictures. Any thread.
struct CubeMap {
  static constexpr int kSides = 6;
  static Quat TurnOf(int side);  // from looking forward to looking at that side
  // Sides of this size have more pixels than the panorama in every direction.
  static int SideSizeFor(Int2 panoramaSize) { return std::max(panoramaSize.x / 2, 16); }

  // Forward is in the middle. Each pixel is the mean of four bilinear samples. Empty when a side is missing.
  Image ToEquirectangular(Int2 size) const;

  std::array<Image, kSides> sides;  // forward, right, back, left, up, down
};

}  // namespace engine
