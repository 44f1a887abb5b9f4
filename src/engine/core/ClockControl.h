#pragma once

namespace engine {

// The world's hand on the Clock.
struct ClockControl {
  static void Reset();
  static void NextFrame(double seconds);
};

}  // namespace engine
