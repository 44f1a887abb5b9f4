/*
 * Joins the parts that serve one controller, so that other code reaches tracking, display,
 * haptics, pointer, gaze ray and gestures through one component. The inline getters pass on the
 * stored references, which may be empty. KelvaneControllerManager calls Initialise when it wakes
 * and Deinitialise when it is destroyed, with the same gesture manager. The grabber, the
 * controller type and the rig have setters and can change while the component lives; priority and
 * hand have getters but no setter here.
 */
#pragma once

#include <memory>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "input/ControllerInputType.h"
#include "input/controllers/HandVisualsDisplay.h"
#include "input/IGrabber.h"

namespace brindlow {

// Forward declarations are enough because this header just stores and returns references to these
// classes. Code that calls a method of one includes that class's own header.
class ControllerDisplayHandler;
class ControllerHapticsHandler;
class ControllerTrackingHandler;
class ControllerTransformRig;
class GazeRayHandler;
class GazeRayTooltipHandler;
class GestureHandler;
class GestureManager;
class HandDisplayHandler;
class SmoothPointerHandler;
struct ControllerTypeDefinition;

// Everything that belongs to one controller.
class KelvaneControllerHandler : public engine::Component {
  RECORD(KelvaneControllerHandler);

 public:
  ControllerPriority Priority() const { return controllerPriority_; }
  ControllerHandedness Handedness() const { return controllerHandedness_; }
  // The return type needs its namespace: inside this class the plain name
  // ControllerTrackingHandler means this method and no longer the class. The same goes for the
  // getters below that share a name with their type.
  brindlow::ControllerTrackingHandler* ControllerTrackingHandler() const { return controllerTrackingHandler_; }
  brindlow::ControllerDisplayHandler* ControllerDisplayHandler() const { return controllerDisplayHandler_; }
  brindlow::ControllerHapticsHandler* ControllerHapticsHandler() const { return controllerHapticsHandler_; }
  brindlow::HandDisplayHandler* HandDisplayHandler() const { return handDisplayHandler_; }
  brindlow::SmoothPointerHandler* SmoothPointerHandler() const { return smoothPointerHandler_; }
  brindlow::GazeRayHandler* GazeRayHandler() const { return gazeRayHandler_; }
  brindlow::GazeRayTooltipHandler* GazeRayTooltipHandler() const { return gazeRayTooltipHandler_; }
  brindlow::GestureHandler* GestureHandler() const { return gestureHandler_; }
  IGrabber* GrabBehaviour() const { return grabBehaviour_; }
  void SetGrabBehaviour(engine::Ref<IGrabber> behaviour) { grabBehaviour_ = behaviour; }

  bool ControllerTracked() const;
  bool ControllerEnabled() const;
  engine::SceneObject* ControllerTransform() const;
  // VRControllerDisplayManager creates the controller's model under this object, which it gets
  // through the manager's ControllerTransformHolder.
  engine::SceneObject* ControllerHolderTransform() const;
  // On the model, or the controller itself where the model has no such attachment point.
  engine::SceneObject* ControllerToolAnchorTransform() const;
  engine::SceneObject* ControllerCanvasAnchorTransform() const;

  void Initialise(GestureManager* gestureManager);
  void Deinitialise(GestureManager* gestureManager);
  void SendHaptics(float amplitude, float seconds, float frequency = 0);
  void SetHandVisualsMode(HandVisualsDisplay display);
  void SetHandVisibilityState(bool isVisible);
  void SetControllerEnabledState(bool isEnabled);

  // None until the controller is found.
  const std::shared_ptr<brindlow::ControllerTypeDefinition>& ControllerTypeDefinition() const {
    return controllerTypeDefinition_;
  }
  void SetControllerTypeDefinition(std::shared_ptr<brindlow::ControllerTypeDefinition> definition) {
    controllerTypeDefinition_ = std::move(definition);
  }
  brindlow::ControllerTransformRig* ControllerTransformRig() const;  // the attachment points on its model
  void SetControllerTransformRig(brindlow::ControllerTransformRig* rig);

 private:
  // GestureHandler::IsPrimary compares this with Primary, so a handler left at Unknown follows the
  // menu controller's branches.
  ControllerPriority controllerPriority_ = ControllerPriority::Unknown;
  ControllerHandedness controllerHandedness_ = ControllerHandedness::Unknown;
  engine::Ref<brindlow::ControllerTrackingHandler> controllerTrackingHandler_;
  engine::Ref<brindlow::ControllerDisplayHandler> controllerDisplayHandler_;
  engine::Ref<brindlow::ControllerHapticsHandler> controllerHapticsHandler_;
  engine::Ref<brindlow::HandDisplayHandler> handDisplayHandler_;
  engine::Ref<brindlow::SmoothPointerHandler> smoothPointerHandler_;
  engine::Ref<IGrabber> grabBehaviour_;
  engine::Ref<brindlow::GazeRayHandler> gazeRayHandler_;
  engine::Ref<brindlow::GazeRayTooltipHandler> gazeRayTooltipHandler_;
  engine::Ref<brindlow::GestureHandler> gestureHandler_;
  // Shared with whoever supplied it: the definition stays alive while this handler holds it, and a
  // change to it is seen by its other holders.
  std::shared_ptr<brindlow::ControllerTypeDefinition> controllerTypeDefinition_;
  engine::Ref<brindlow::ControllerTransformRig> controllerTransformRig_;
};

}  // namespace brindlow
