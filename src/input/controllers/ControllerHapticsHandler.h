#pragma once

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"

namespace brindlow {

class ControllerTrackingHandler;
class KelvaneControllerHandler;

// Pulses of one controller, as strong as its type wants them.
class ControllerHapticsHandler : public engine::Component {
  RECORD(ControllerHapticsHandler);

 public:
  void Initialise(KelvaneControllerHandler* handler);
  void SendHaptics(float amplitude, float seconds, float frequency);  // nothing before the controller was found

 private:
  engine::Ref<KelvaneControllerHandler> controllerHandler_;
  engine::Ref<ControllerTrackingHandler> controllerTrackingHandler_;
};

}  // namespace brindlow
