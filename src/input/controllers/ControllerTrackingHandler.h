#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "input/gestures/InputActionProperty.h"

namespace brindlow {

class ControllerDisplayHandler;
class KelvaneControllerHandler;

// Finds a controller and follows whether it is tracked. Its object is hidden until it was found.
class ControllerTrackingHandler : public engine::Component {
  RECORD(ControllerTrackingHandler);

 public:
  static inline engine::Ref<ControllerTrackingHandler> Instance;  // the one that woke last

  engine::Event<> ControllerDetected;
  engine::Event<bool> ControllerTrackingStateChanged;

  engine::SceneObject* Controller() const { return controller_; }
  bool ControllerTracked() const { return controllerTracked_; }
  bool ControllerFound() const { return controllerInitialFind_; }
  const std::string& InputDevice() const { return inputDevice_; }  // the device's name; empty until found

  void Initialise(KelvaneControllerHandler* handler);
  void UpdateTrackingState(bool isTracked);

 protected:
  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  engine::Routine HandVisibilityMonitor();
  bool FindDevice();  // whether there is another one, which is then shown
  void OnTrackingStarted(engine::InputAction&) { UpdateTrackingState(true); }
  void OnTrackingEnded(engine::InputAction&) { UpdateTrackingState(false); }

  InputActionProperty controllerTrackingStateAction_;
  engine::Ref<engine::SceneObject> controller_;
  engine::Ref<KelvaneControllerHandler> controllerHandler_;
  engine::Ref<ControllerDisplayHandler> controllerDisplayHandler_;
  bool controllerInitialFind_ = false;
  bool controllerTracked_ = false;
  std::string inputDevice_;
};

}  // namespace brindlow
