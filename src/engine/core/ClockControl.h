#pragma once

namespace engine {

// Sets the Clock's values. Only for the World.
struct ClockControl {
  static void Reset();
  static void NextFrame(double seconds);
};

}  // namespace engine
