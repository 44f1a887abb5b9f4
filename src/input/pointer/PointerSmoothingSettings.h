#pragma once

#include "engine/data/Record.h"

namespace brindlow {

// How a pointer follows its hand: small movements are damped, those beyond the limits followed at once.
struct PointerSmoothingSettings {
  RECORD(PointerSmoothingSettings, "Preset");
  bool UseSmoothing = false;
  float PositionSmoothing = 0.005f;  // metres, 0.001..1
  float RotationSmoothing = 1.5f;    // degrees, 0.001..15
};

}  // namespace brindlow
