/*
 * Passes pulses on to the current device for the hand that KelvaneControllerHandler names.
 * Initialise must come first, since it supplies both the hand and the tracking state that
 * SendHaptics checks.
 */
#include "input/controllers/ControllerHapticsHandler.h"

#include "engine/data/Fields.h"
#include "engine/devices/Devices.h"
#include "input/controllers/ControllerTrackingHandler.h"
#include "input/controllers/ControllerTypeDefinition.h"
#include "input/controllers/KelvaneControllerHandler.h"

namespace brindlow {

COMPONENT(ControllerHapticsHandler)

void ControllerHapticsHandler::Initialise(KelvaneControllerHandler* handler) {
  controllerHandler_ = handler;
  controllerTrackingHandler_ = handler->ControllerTrackingHandler();
}

void ControllerHapticsHandler::SendHaptics(float amplitude, float seconds, float frequency) {
  if (!controllerTrackingHandler_ || !controllerTrackingHandler_->ControllerFound() || !IsActiveAndEnabled()) return;
  // An amplitude of 0.8 with a modifier of 0.5 is sent as 0.4; while no type is set, it goes out
  // unscaled.
  if (const auto& type = controllerHandler_->ControllerTypeDefinition()) amplitude *= type->HapticsStrengthModifier;
  engine::Devices::Get().Current().Vibrate(HandOf(controllerHandler_->Handedness()), amplitude, seconds, frequency);
}

}  // namespace brindlow
