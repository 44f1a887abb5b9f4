#pragma once

#include "input/player/CameraFadeManager.h"

namespace brindlow {

// Fades the whole view to a colour, or back with a clear one. Does nothing in a scene without a player.
inline void FadeView(engine::Color colour, float seconds) {
  if (CameraFadeManager* fade = CameraFadeManager::Instance) fade->FadeToColorOverTime(colour, seconds);
}

}  // namespace brindlow
