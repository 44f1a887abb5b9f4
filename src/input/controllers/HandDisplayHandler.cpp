/*
 * Switches between the controller's and the hand's model holders, and links the hand's model to
 * the trigger and grip events. The chosen mode and the visibility are kept apart, and a holder is
 * active when both allow it. Initialise and Deinitialise find the events through the controller's
 * priority in GestureManager.
 */
#include "input/controllers/HandDisplayHandler.h"

#include "engine/data/Fields.h"
#include "input/controllers/HandModelBehaviour.h"
#include "input/controllers/KelvaneControllerHandler.h"
#include "input/gestures/GestureHandler.h"
#include "input/gestures/GestureManager.h"

namespace brindlow {

COMPONENT(HandDisplayHandler, FIELD(controllerModelHolder_).Required(), FIELD(handModelHolder_),
          FIELD(handModelBehaviour_))

namespace {
GestureHandler* GesturesOf(const KelvaneControllerHandler& controller, const GestureManager* manager) {
  // Without a manager or a known priority there are no gestures, and the callers then link
  // nothing.
  if (!manager || controller.Priority() == ControllerPriority::Unknown) return nullptr;
  return manager->GetGestureHandlerByControllerPriority(controller.Priority());
}
}  // namespace

void HandDisplayHandler::SetHandVisualsMode(HandVisualsDisplay display) {
  handVisuals_ = display;
  // Tool and Unknown match neither holder, so both are switched off.
  if (controllerModelHolder_)
    controllerModelHolder_->SetActive(handVisible_ && display == HandVisualsDisplay::Controller);
  if (handModelHolder_) handModelHolder_->SetActive(handVisible_ && display == HandVisualsDisplay::Hand);
}

void HandDisplayHandler::SetHandVisibilityState(bool isVisible) {
  handVisible_ = isVisible;
  // Applies the remembered mode again, so a hand that was hidden returns as it was.
  SetHandVisualsMode(handVisuals_);
}

void HandDisplayHandler::Initialise(KelvaneControllerHandler* handler, GestureManager* gestureManager) {
  GestureHandler* gestures = GesturesOf(*handler, gestureManager);
  // The hand's model is optional; without it there is nobody to tell.
  if (!gestures || !handModelBehaviour_) return;
  gestures->TriggerStateChanged.Add(handModelBehaviour_.Get(), &HandModelBehaviour::TriggerStateChanged);
  gestures->GripStateChanged.Add(handModelBehaviour_.Get(), &HandModelBehaviour::GripStateChanged);
}

void HandDisplayHandler::Deinitialise(KelvaneControllerHandler* handler, GestureManager* gestureManager) {
  // Must find the same GestureHandler as Initialise did: with another manager or a changed
  // priority, the first links would remain.
  GestureHandler* gestures = GesturesOf(*handler, gestureManager);
  if (!gestures || !handModelBehaviour_) return;
  gestures->TriggerStateChanged.Remove(handModelBehaviour_.Get(), &HandModelBehaviour::TriggerStateChanged);
  gestures->GripStateChanged.Remove(handModelBehaviour_.Get(), &HandModelBehaviour::GripStateChanged);
}

}  // namespace brindlow
