#pragma once

#include "ui/tooltips/TooltipManager.h"

namespace brindlow {

// For panels that close under the pointer, and would leave a control's tooltip behind.
struct TooltipHandler {
  static void HideTooltip() {
    if (TooltipManager::Instance) TooltipManager::Instance->HideTooltip();
  }
};

}  // namespace brindlow
