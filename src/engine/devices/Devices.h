#pragma once

#include <memory>
#include <string_view>

#include "engine/devices/InputAction.h"
#include "engine/devices/XrDevice.h"

namespace engine {

class Keyboard;

// The device in use and the actions that its inputs raise. One exists while the application runs.
// Whatever was held is released when the controller is no longer tracked, when the device loses the
// focus and when another device takes its place. A press that began while the input went to the system's menu, or the
// headset was off, isn't for the program.
class Devices : public Object {
 public:
  explicit Devices(std::unique_ptr<XrDevice> device);
  ~Devices() override;
  static Devices& Get();
  static bool Exists();

  XrDevice& Current() const { return *device_; }
  void Use(std::unique_ptr<XrDevice> device);  // between frames
  Event<> DeviceChanged;

  enum class Input {
    IsTracked,
    Tracking,
    Position,
    Rotation,
    AimPosition,
    AimRotation,
    Trigger,
    Grip,
    Thumbstick,
    ThumbstickClick,
    ThumbstickTouch,
    MenuButton,
    RotateButton,
  };
  static constexpr int kInputCount = 13;
  InputAction& Action(Hand hand, Input input) const;
  // By its name in scene files, such as "Right/Trigger"; none when there is no such action.
  InputAction* FindAction(std::string_view name) const;

  // Whether the user can act: the headset is worn, and the program has the input.
  bool HasFocus() const { return !isChanging_ && device_->GetPresence() == XrDevice::Presence::Focused; }

  // Once a frame: raises the actions' events and moves what follows the head and hands.
  void Distribute();
  // After that: where pointers are fed from.
  Event<> Moved;
  Event<XrDevice::Placement> PlacementAsked;  // the head is in its new place by then

 private:
  void RaiseActions();

  std::unique_ptr<XrDevice> device_;
  bool isChanging_ = false;
  std::unique_ptr<InputAction> actions_[2][kInputCount];
  bool isPressForOthers_[2][kInputCount]{};
};

}  // namespace engine
