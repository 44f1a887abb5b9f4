#pragma once

#include "engine/core/Event.h"

namespace brindlow {

// The system's overlay menu. Give it to GestureManager::LinkOverlayMenuManager and
// ControllerTooltipsManager::LinkOverlayMenuManager: while it is open, controllers steer nothing else.
class IOverlayMenu {
 public:
  virtual ~IOverlayMenu() = default;
  engine::Event<bool> OverlayMenuActiveStateChanged;
};

}  // namespace brindlow
