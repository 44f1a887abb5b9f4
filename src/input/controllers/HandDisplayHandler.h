/*
 * Holds what is shown for one hand and whether it is visible. KelvaneControllerHandler forwards
 * its display calls here and passes the GestureManager whose events move the hand's model.
 */
#pragma once

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "input/controllers/HandVisualsDisplay.h"

namespace brindlow {

class GestureManager;
class HandModelBehaviour;
class KelvaneControllerHandler;

// Shows the controller's model, a hand, or neither.
class HandDisplayHandler : public engine::Component {
  RECORD(HandDisplayHandler);

 public:
  engine::SceneObject* ControllerHolderTransform() const { return controllerModelHolder_; }
  bool ControllerEnabled() const { return controllerEnabled_; }
  // Stores the flag for ControllerEnabled and changes nothing on display.
  void SetControllerEnabledState(bool isEnabled) { controllerEnabled_ = isEnabled; }
  void SetHandVisualsMode(HandVisualsDisplay display);
  void SetHandVisibilityState(bool isVisible);

  void Initialise(KelvaneControllerHandler* handler, GestureManager* gestureManager);
  // Call with the manager given to Initialise, so that the same event links are removed.
  void Deinitialise(KelvaneControllerHandler* handler, GestureManager* gestureManager);

 private:
  engine::Ref<engine::SceneObject> controllerModelHolder_;
  engine::Ref<engine::SceneObject> handModelHolder_;
  engine::Ref<HandModelBehaviour> handModelBehaviour_;
  // Kept while the hand is hidden, and can be changed meanwhile without showing it.
  HandVisualsDisplay handVisuals_ = HandVisualsDisplay::Controller;
  bool controllerEnabled_ = true;
  bool handVisible_ = true;
};

}  // namespace brindlow
