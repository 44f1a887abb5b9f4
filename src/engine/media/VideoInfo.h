#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

#include "engine/math/Types.h"

namespace engine {

// The properties of a video file.
struct VideoInfo {
  // Containers round time stamps, some to the millisecond: a frame is due this many seconds before its stamp.
  static constexpr double kStampTolerance = 0.002;

  int64_t FrameCount() const { return std::llround(length * frameRate); }
  int64_t FrameAt(double seconds) const {
    const auto frame = static_cast<int64_t>((seconds + kStampTolerance) * frameRate);
    return length > 0 ? std::clamp<int64_t>(FrameCount() - 1, 0, frame) : frame;
  }

  Int2 size{0};       // as it is to be shown, in square pixels
  double length = 0;  // seconds; 0 when the file does not tell
  double frameRate = 0;
};

}  // namespace engine
