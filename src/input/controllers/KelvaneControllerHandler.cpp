/*
 * Joins the parts of one controller behind a single object, so that other code needs to know just
 * this one. Most calls are forwarded to the tracking, haptics or hand display handler. The type
 * and rig are different: ControllerDisplayHandler sets them when it makes a model, and the anchors
 * depend on that rig. Initialise links the parts, and Deinitialise undoes the gesture links.
 */
#include "input/controllers/KelvaneControllerHandler.h"

#include "engine/data/Fields.h"
#include "input/controllers/ControllerDisplayHandler.h"
#include "input/controllers/ControllerHapticsHandler.h"
#include "input/controllers/ControllerTrackingHandler.h"
#include "input/controllers/ControllerTransformRig.h"
#include "input/controllers/HandDisplayHandler.h"
#include "input/gestures/GestureHandler.h"
#include "input/gestures/GestureManager.h"
#include "input/IControllerCanvases.h"
#include "input/pointer/GazeRayHandler.h"
#include "input/pointer/GazeRayTooltipHandler.h"
#include "input/pointer/SmoothPointerHandler.h"

namespace brindlow {

using engine::SceneObject;

// The Required parts are used below without null checks.
COMPONENT(KelvaneControllerHandler, FIELD(controllerPriority_).Required(), FIELD(controllerHandedness_).Required(),
          FIELD(controllerTrackingHandler_).Required(), FIELD(controllerDisplayHandler_).Required(),
          FIELD(controllerHapticsHandler_).Required(), FIELD(handDisplayHandler_).Required(),
          FIELD(smoothPointerHandler_).Required(), FIELD(gazeRayHandler_).Required(), FIELD(gazeRayTooltipHandler_),
          FIELD(gestureHandler_).Required())

bool KelvaneControllerHandler::ControllerTracked() const {
  return controllerTrackingHandler_->ControllerTracked();
}
bool KelvaneControllerHandler::ControllerEnabled() const {
  return handDisplayHandler_->ControllerEnabled();
}
SceneObject* KelvaneControllerHandler::ControllerTransform() const {
  // This object stays inactive until ControllerTrackingHandler has found a device.
  return controllerTrackingHandler_->Controller();
}
SceneObject* KelvaneControllerHandler::ControllerHolderTransform() const {
  return handDisplayHandler_->ControllerHolderTransform();
}
SceneObject* KelvaneControllerHandler::ControllerToolAnchorTransform() const {
  // There is no rig before the first model, and a model may lack this point; tools then hang on
  // the controller's object.
  SceneObject* anchor = controllerTransformRig_ ? controllerTransformRig_->ToolsAnchorPosition() : nullptr;
  return anchor ? anchor : ControllerTransform();
}
SceneObject* KelvaneControllerHandler::ControllerCanvasAnchorTransform() const {
  SceneObject* anchor = controllerTransformRig_ ? controllerTransformRig_->ControllerCanvasAnchorPosition() : nullptr;
  return anchor ? anchor : ControllerTransform();
}

void KelvaneControllerHandler::Initialise(GestureManager* gestureManager) {
  // Tracking learns of the display handler here, and the display handler needs this object before
  // tracking calls it, so the two belong together.
  controllerTrackingHandler_->Initialise(this);
  controllerDisplayHandler_->Initialise(this);
  controllerHapticsHandler_->Initialise(this);
  handDisplayHandler_->Initialise(this, gestureManager);
}
void KelvaneControllerHandler::Deinitialise(GestureManager* gestureManager) {
  // Just the hand display listens to the manager's gestures; the tracking handler drops its own
  // listeners when disabled.
  handDisplayHandler_->Deinitialise(this, gestureManager);
}

void KelvaneControllerHandler::SendHaptics(float amplitude, float seconds, float frequency) {
  // Pulses are dropped while no controller has been found.
  controllerHapticsHandler_->SendHaptics(amplitude, seconds, frequency);
}
void KelvaneControllerHandler::SetHandVisualsMode(HandVisualsDisplay display) {
  handDisplayHandler_->SetHandVisualsMode(display);
}
void KelvaneControllerHandler::SetHandVisibilityState(bool isVisible) {
  handDisplayHandler_->SetHandVisibilityState(isVisible);
}
void KelvaneControllerHandler::SetControllerEnabledState(bool isEnabled) {
  // Sets a flag that ControllerEnabled reports; the models stay as they are.
  handDisplayHandler_->SetControllerEnabledState(isEnabled);
}

// Outside the class scope the return type's plain name still means the type; in the parameter
// below it would mean this method, hence the namespace there.
ControllerTransformRig* KelvaneControllerHandler::ControllerTransformRig() const {
  return controllerTransformRig_;
}

void KelvaneControllerHandler::SetControllerTransformRig(brindlow::ControllerTransformRig* rig) {
  // Stored before the canvases are placed, so that ControllerCanvasAnchorTransform already answers
  // with the new anchor.
  controllerTransformRig_ = rig;
  // Also runs for a null rig, since the canvases must then leave the old model's anchor.
  if (IControllerCanvases* canvases = IControllerCanvases::Instance) canvases->PositionControllerCanvas();
}

}  // namespace brindlow
