#pragma once

#include "engine/core/Event.h"

namespace brindlow {

// What the canvases on the controllers need to know of the open layout.
class ILayoutGrabMode {
 public:
  virtual ~ILayoutGrabMode() = default;
  engine::Event<bool> OnGrabModeTwoHandedTogglePressed;
  virtual bool IsInComponentGrabMode() const = 0;
};

}  // namespace brindlow
