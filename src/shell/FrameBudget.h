#pragma once

#include <cstddef>
#include <cstdint>
#include <utility>

#include "engine/core/Clock.h"

namespace brindlow {

// Limits work to so many steps a frame, however many calls ask for it. Unlike a TimeSlice it doesn't depend on the
// machine's load, so a small job is always done at once.
class FrameBudget {
 public:
  explicit FrameBudget(size_t stepsPerFrame) : stepsPerFrame_(stepsPerFrame) {}

  // False when this frame's steps are used up.
  bool Spend(size_t steps = 1) {
    if (engine::Clock::Frame() != std::exchange(frame_, engine::Clock::Frame())) spent_ = 0;
    spent_ += steps;
    return spent_ <= stepsPerFrame_;
  }

 private:
  size_t stepsPerFrame_;
  size_t spent_ = 0;
  uint64_t frame_ = 0;
};

}  // namespace brindlow
