#pragma once

#include "engine/devices/openxr/Instance.h"
#include "engine/devices/XrDevice.h"

namespace engine::openxr {

// Both controllers, or bare hands where the run-time makes controllers of them.
class Controllers {
 public:
  // Suggests what each input is on every known kind of controller.
  explicit Controllers(Instance& instance);
  ~Controllers();
  Controllers(const Controllers&) = delete;
  Controllers& operator=(const Controllers&) = delete;

  // Extensions that let further controllers tell their inputs.
  static std::vector<std::string> WantedExtensions();

  bool Attach(XrSession session);  // once for each session, before its first frame
  void Detach();

  void Read(Hand hand, XrSpace origin, XrTime time, ControllerState& state) const;
  bool Sync() const;  // whether the program has the input
  void Vibrate(Hand hand, float amplitude, float seconds, float frequency) const;

  // Asks the run-time what is held now.
  void UpdateNames();
  std::string Name(Hand hand) const;  // empty until it is known

 private:
  enum Input {
    GripPose,
    AimPose,
    Trigger,
    Squeeze,
    Thumbstick,
    ThumbstickClick,
    ThumbstickTouch,
    Menu,
    Rotate,
    Haptic
  };
  static constexpr int kInputCount = 10;
  struct Binding {
    Input input;
    const char* left;
    const char* right;
  };
  struct Profile;
  static const std::vector<Profile>& Profiles();

  void Suggest(const Profile& profile);
  XrPath PathOf(const std::string& text) const;
  XrActionStateGetInfo Ask(Input input, Hand hand) const;
  bool ReadFlag(Input input, Hand hand) const;
  float ReadNumber(Input input, Hand hand) const;
  void ReadThumb(Hand hand, ControllerState& state) const;
  TrackedPose Locate(XrSpace space, XrSpace origin, XrTime time, const Pose& last) const;

  Instance& instance_;
  XrSession session_ = XR_NULL_HANDLE;
  XrActionSet set_ = XR_NULL_HANDLE;
  XrAction actions_[kInputCount]{};
  XrPath hands_[2]{};
  XrSpace grips_[2]{};
  XrSpace aims_[2]{};
  const Profile* held_[2]{};  // none until it is known
};

}  // namespace engine::openxr
