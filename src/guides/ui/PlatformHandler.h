#pragma once

namespace brindlow {

// Guides have one form, that of the headset; at a desk the mouse and keys stand in for the controllers.
struct PlatformHandler {
  // No caller yet.
  static constexpr bool IsVR() { return true; }
};

}  // namespace brindlow
