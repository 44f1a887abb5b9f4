#pragma once

#include <span>

#include "engine/core/Event.h"

namespace engine {

// The mix of all sound sources. It is played on the system's current sound device; without one, the sources advance all
// the same.
class Sound {
 public:
  static constexpr int kRate = 48000;

  // Everything played from now on, with or without a device, as interleaved stereo. Raised on the sound thread.
  static SharedEvent<std::span<const float>>& Played();

  // Off: no device is opened, as for tests and tours that nobody listens to. Main thread.
  static void UseDevice(bool on);
};

}  // namespace engine
