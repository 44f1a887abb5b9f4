#pragma once

#include "engine/core/Ref.h"

namespace brindlow {

// Picks up parts of a layout or guide with a controller.
class IGrabber {
 public:
  // A running guide's grabber serves both hands; a layout has one on each KelvaneControllerHandler.
  static inline engine::Ref<IGrabber> OfGuide;
  virtual ~IGrabber() = default;
  virtual bool IsGrabbing() const = 0;
  virtual void ReleaseGrab() = 0;  // lets go of what it holds, as if the button were released
};

}  // namespace brindlow
