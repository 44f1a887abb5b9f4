#pragma once

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"

namespace brindlow {

class ControllerTrackingHandler;
class KelvaneControllerHandler;

// Sends haptic pulses to one controller, scaled by the strength that its type defines.
class ControllerHapticsHandler : public engine::Component {
  RECORD(ControllerHapticsHandler);

 public:
  void Initialise(KelvaneControllerHandler* handler);
  void SendHaptics(float amplitude, float seconds, float frequency);  // ignored until the controller is found

 private:
  engine::Ref<KelvaneControllerHandler> controllerHandler_;
  engine::Ref<ControllerTrackingHandler> controllerTrackingHandler_;
};

}  // namespace brindlow
