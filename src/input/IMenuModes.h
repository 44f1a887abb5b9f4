#pragma once

#include "engine/core/Event.h"
#include "shell/InteractionMenuMode.h"

namespace brindlow {

// The interaction menu. Give it to ControllerTooltipsManager::LinkInteractionMenuManager.
class IMenuModes {
 public:
  virtual ~IMenuModes() = default;
  engine::Event<InteractionMenuMode> MenuModeChanged;
};

}  // namespace brindlow
