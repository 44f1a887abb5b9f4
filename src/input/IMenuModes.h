#pragma once

#include "engine/core/Event.h"
#include "shell/InteractionMenuMode.h"

namespace brindlow {

// The interaction menu, as ControllerTooltipsManager::LinkInteractionMenuManager takes it.
class IMenuModes {
 public:
  virtual ~IMenuModes() = default;
  engine::Event<InteractionMenuMode> MenuModeChanged;
};

}  // namespace brindlow
