#pragma once

#include <map>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "input/ControllerInputType.h"
#include "input/gestures/InputActionProperty.h"

namespace brindlow {

class KelvaneControllerHandler;

// Turns what a device reports of one controller into its owner's pose, the press of its ray on
// panels, and calls of its gesture handler.
class KelvaneXRController : public engine::Component {
  RECORD(KelvaneXRController);

 public:
  static constexpr int kOrder = -450;  // the pose is there before rays are cast

  enum class Input {
    TrackedState,
    TrackingState,
    Position,
    Rotation,
    Thumbstick,
    ThumbstickClick,
    ThumbstickTouch,
    Trigger,
    Grip,
    Menu,
    Rotate,
  };
  const InputActionProperty& Property(Input input) const { return this->*Slot(input); }

  // Whether the controller's ray presses what it meets on panels.
  bool IsUIPressed() const { return isUIPressed_; }
  // Reads pose and press again: each frame, as soon as the devices have moved.
  void UpdateInput();

  static bool IsPressed(const engine::InputAction* action);
  static engine::Vec2 ReadVector2Value(const engine::InputAction* action);

  // No caller yet.
  // Switches the old property's own action off and the new one's on; actions that are only named are left alone.
  void SetProperty(Input input, InputActionProperty property);
  static float ReadValue(const engine::InputAction* action);

 protected:
  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  static InputActionProperty KelvaneXRController::*Slot(Input input);
  void Listen(Input input, ControllerInputType type);
  void OnActionChanged(engine::InputAction& action);
  void UpdateTrackingInput();

  InputActionProperty trackedStateAction_, trackingStateAction_, positionAction_, rotationAction_, thumbstickAction_,
      thumbstickClickAction_, thumbstickTouchAction_, triggerAction_, gripAction_, menuAction_, rotateAction_;
  engine::Ref<KelvaneControllerHandler> kelvaneControllerHandler_;
  std::map<engine::InputAction*, ControllerInputType> inputActionDictionary_;
  bool isUIPressed_ = false;
  bool hasWarned_ = false;
};

}  // namespace brindlow
