#pragma once

#include "engine/core/Event.h"

namespace brindlow {

// The system's overlay menu. While it is open the controllers operate nothing else: GestureManager and
// ControllerTooltipsManager listen to it (LinkOverlayMenuManager).
class IOverlayMenu {
 public:
  virtual ~IOverlayMenu() = default;
  engine::Event<bool> OverlayMenuActiveStateChanged;
};

}  // namespace brindlow
