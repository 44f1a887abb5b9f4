/*
 * Passes requests for one hand on to that hand's controller handler. ControllerHandler turns the
 * hand into a handler, and the methods that take a hand go through it and test the result, so a
 * hand without a handler gives null or false, or is ignored. OnWake publishes Instance,
 * initialises both handlers with the shared gesture manager and then connects tooltips and
 * canvases; OnDestroy undoes the initialisation. The visual display mode is the one request that
 * also depends on the SDK in use.
 */
#include "input/controllers/KelvaneControllerManager.h"

#include "engine/data/Fields.h"
#include "input/controllers/KelvaneControllerHandler.h"
#include "input/gestures/GestureManager.h"
#include "input/hints/ControllerTooltipsManager.h"
#include "input/IControllerCanvases.h"
#include "input/player/VQManager.h"
#include "input/pointer/GazeManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "input/pointer/GazeRayTooltipHandler.h"
#include "shell/ApplicationManager.h"

namespace brindlow {

using engine::SceneObject;

COMPONENT(KelvaneControllerManager, FIELD(rightController_).Required(), FIELD(leftController_).Required(),
          FIELD(gestureManager_).Required(), FIELD(vqManager_).Required())

void KelvaneControllerManager::OnWake() {
  // Set first, so that code run by the calls below can already find this manager through Instance.
  Instance = this;
  for (KelvaneControllerHandler* controller : {RightController(), LeftController()})
    if (controller) controller->Initialise(gestureManager_);
  ApplicationManager& application = ApplicationManager::Instance();
  // The hand decides which tooltip goes where: the right controller supplies the pointer's and the
  // left one the menu's, without a look at Priority.
  if (rightController_) application.SetPointerTooltip(rightController_->GazeRayTooltipHandler());
  if (leftController_) application.SetMenuTooltip(leftController_->GazeRayTooltipHandler());
  // Comes after the controllers are initialised. Canvases are optional, and without them there is
  // nothing to place.
  if (IControllerCanvases* canvases = IControllerCanvases::Instance) canvases->PositionControllerCanvas();
}

void KelvaneControllerManager::OnDestroy() {
  for (KelvaneControllerHandler* controller : {RightController(), LeftController()})
    if (controller) controller->Deinitialise(gestureManager_);
}

KelvaneControllerHandler* KelvaneControllerManager::ControllerHandler(ControllerHandedness hand) const {
  switch (hand) {
    case ControllerHandedness::Left:
      return leftController_;
    case ControllerHandedness::Right:
      return rightController_;
    // Unknown ends here. Callers must expect null for it, as for a hand whose field is empty.
    default:
      return nullptr;
  }
}

bool KelvaneControllerManager::ControllerTracked(ControllerHandedness hand) const {
  const KelvaneControllerHandler* controller = ControllerHandler(hand);
  return controller && controller->ControllerTracked();
}
bool KelvaneControllerManager::ControllerEnabled(ControllerHandedness hand) const {
  const KelvaneControllerHandler* controller = ControllerHandler(hand);
  return controller && controller->ControllerEnabled();
}
SceneObject* KelvaneControllerManager::ControllerTransform(ControllerHandedness hand) const {
  const KelvaneControllerHandler* controller = ControllerHandler(hand);
  return controller ? controller->ControllerTransform() : nullptr;
}
SceneObject* KelvaneControllerManager::ControllerTransformHolder(ControllerHandedness hand) const {
  const KelvaneControllerHandler* controller = ControllerHandler(hand);
  return controller ? controller->ControllerHolderTransform() : nullptr;
}

void KelvaneControllerManager::SendHaptics(ControllerHandedness hand, float amplitude, float seconds, float frequency) {
  if (KelvaneControllerHandler* controller = ControllerHandler(hand))
    controller->SendHaptics(amplitude, seconds, frequency);
}

void KelvaneControllerManager::SetHandState(ControllerHandedness hand, HandVisualsDisplay display) {
  if (KelvaneControllerHandler* controller = ControllerHandler(hand)) controller->SetHandVisualsMode(display);
}
void KelvaneControllerManager::SetBothHandState(HandVisualsDisplay display) {
  SetHandState(ControllerHandedness::Right, display);
  SetHandState(ControllerHandedness::Left, display);
}
void KelvaneControllerManager::SetHandVisibilityState(ControllerHandedness hand, bool isVisible) {
  if (KelvaneControllerHandler* controller = ControllerHandler(hand)) controller->SetHandVisibilityState(isVisible);
}
void KelvaneControllerManager::SetBothHandVisibilityState(bool isVisible) {
  SetHandVisibilityState(ControllerHandedness::Right, isVisible);
  SetHandVisibilityState(ControllerHandedness::Left, isVisible);
}

void KelvaneControllerManager::SetControllerVisualDisplayMode(ControllerHandedness hand, HandVisualsDisplay display) {
  // With another SDK neither the hand visuals nor the tooltips change.
  if (vqManager_->CurrentVRSDK() != VRSDK::OpenXR) return;
  // A hand other than Right counts as Left here, so Unknown changes the left hand, whereas
  // SetHandState itself would ignore it.
  SetHandState(hand == ControllerHandedness::Right ? hand : ControllerHandedness::Left, display);
  // The tooltip manager gets the hand as it was passed in, with true for the Controller display
  // and false for another mode.
  if (ControllerTooltipsManager* hints = ControllerTooltipsManager::Instance)
    hints->CorrectControllerTooltipState(hand, display == HandVisualsDisplay::Controller);
}

// Searches the active ray handlers for the one that holds this very interactor object. Null can
// therefore also mean that the interactor's handler is not in the active list at the moment.
GazeRayHandler* KelvaneControllerManager::GetControllerHandlerByInteractor(
    const KelvaneXRRayInteractor* interactor) const {
  const GazeManager* rays = GazeManager::Instance;
  if (!rays || !interactor) return nullptr;
  for (GazeRayHandler* handler : rays->GetActiveRayHandlers())
    if (handler->RayInteractor() == interactor) return handler;
  return nullptr;
}

}  // namespace brindlow
