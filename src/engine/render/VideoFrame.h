#pragma once

#include <array>
#include <cstdint>
#include <memory>

#include "engine/math/Types.h"

namespace engine {

// One decoded picture of a video, as planes of Y, U and V. Any thread.
struct VideoFrame {
  struct Plane {
    const uint8_t* values = nullptr;  // rows from the top down
    Int2 size{0};
    int stride = 0;  // bytes from one row to the next
  };

  std::array<Plane, 3> planes;
  Mat4 yuvToRgb{1};                    // takes (y, u, v, 1), each 0..1
  float aspect = 1;                    // width by height as it is to be shown; pixels need not be square
  double time = 0;                     // seconds from the video's beginning
  std::shared_ptr<const void> memory;  // keeps the planes alive
};

}  // namespace engine
