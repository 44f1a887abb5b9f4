#pragma once

#include "engine/ui/Canvas.h"

namespace brindlow {

// For settings that depend on a switch: while it is off they stay visible, but dimmed and not interactable.
inline void SetSettingsGroupUsable(engine::CanvasGroup& group, bool isUsable) {
  group.SetAlpha(isUsable ? 1 : 0.2f);
  group.SetInteractable(isUsable);
}

}  // namespace brindlow
