#pragma once

#include "engine/ui/Canvas.h"

namespace brindlow {

// Settings that depend on a switch stay in their place, faint and inert, while it is off.
inline void SetSettingsGroupUsable(engine::CanvasGroup& group, bool isUsable) {
  group.SetAlpha(isUsable ? 1 : 0.2f);
  group.SetInteractable(isUsable);
}

}  // namespace brindlow
