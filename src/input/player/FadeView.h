#pragma once

#include "input/player/CameraFadeManager.h"

namespace brindlow {

// Fades the whole view to a colour, or back with a clear one. Does nothing in a scene without a player.
inline void FadeView(engine::Color colour, float seconds) {
  if (CameraFadeManager* fade = CameraFadeManager::Instance) fade->FadeToColorOverTime(colour, seconds);
}

// Covers the view with black while it lives, for what nobody should see jump. Begin after kSeconds.
class CoveredView {
 public:
  static constexpr float kSeconds = 0.2f;
  CoveredView() { FadeView({0, 0, 0, 1}, kSeconds); }
  CoveredView(const CoveredView&) = delete;
  ~CoveredView() { FadeView({0, 0, 0, 0}, kSeconds); }
};

}  // namespace brindlow
