#pragma once

#include <span>

#include "engine/core/Event.h"

namespace engine {

// What all sound sources play together. It goes to the system's present sound device; without one, time
// passes for the sources all the same.
class Sound {
 public:
  static constexpr int kRate = 48000;

  // Everything played from now on, device or not: both ears in turn. Raised on the sound thread.
  static SharedEvent<std::span<const float>>& Played();

  // Off: no device is opened, as for tests and tours that nobody listens to. Main thread.
  static void UseDevice(bool on);
};

}  // namespace engine
