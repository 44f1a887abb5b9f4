/*
 * Turns the state of the device's two controllers into the values of named actions, one for each
 * hand and input. Distribute is the step that does so: it moves the origin, feeds the actions,
 * moves the followers, passes on a placement that was asked for and raises Moved last. Presses and
 * the stick read zero without focus or tracking, while poses go on. The one instance registers
 * itself for Get while it lives.
 */
#include "engine/devices/Devices.h"

#include <array>

#include "engine/core/Log.h"
#include "engine/devices/PoseFollower.h"
#include "engine/devices/XrOrigin.h"

namespace engine {
namespace {

using Input = Devices::Input;

Devices* current = nullptr;

// The name is what follows the hand in an action's full name, as in "Left/Trigger".
struct InputName {
  const char* name;
  InputAction::Kind kind;
};

// In the order of Devices::Input.
constexpr std::array<InputName, Devices::kInputCount> kInputs{{
    {"IsTracked", InputAction::Kind::Button},
    {"Tracking", InputAction::Kind::Tracking},
    {"Position", InputAction::Kind::Position},
    {"Rotation", InputAction::Kind::Rotation},
    {"AimPosition", InputAction::Kind::Position},
    {"AimRotation", InputAction::Kind::Rotation},
    {"Trigger", InputAction::Kind::Axis},
    {"Grip", InputAction::Kind::Axis},
    {"Thumbstick", InputAction::Kind::Stick},
    {"ThumbstickClick", InputAction::Kind::Button},
    {"ThumbstickTouch", InputAction::Kind::Button},
    {"MenuButton", InputAction::Kind::Button},
    {"RotateButton", InputAction::Kind::Button},
}};

const char* HandName(Hand hand) {
  return hand == Hand::Left ? "Left" : "Right";
}

Vec4 FromFlag(bool flag) {
  return {flag ? 1.0f : 0.0f, 0, 0, 0};
}
Vec4 FromNumber(float number) {
  return {number, 0, 0, 0};
}
Vec4 FromRotation(Quat q) {
  return {q.x, q.y, q.z, q.w};
}

Vec4 ValueOf(Input input, const ControllerState& state) {
  switch (input) {
    case Input::IsTracked:
      return FromFlag(state.isTracked);
    case Input::Tracking:
      // Two flags in one number: 1 for the position and 2 for the rotation, so both together give
      // 3 and rotation alone gives 2.
      return FromNumber((state.grip.hasPosition ? 1.0f : 0.0f) + (state.grip.hasRotation ? 2.0f : 0.0f));
    case Input::Position:
      return Vec4(state.grip.pose.position, 0);
    case Input::Rotation:
      return FromRotation(state.grip.pose.rotation);
    case Input::AimPosition:
      return Vec4(state.aim.pose.position, 0);
    case Input::AimRotation:
      return FromRotation(state.aim.pose.rotation);
    case Input::Trigger:
      return FromNumber(state.trigger);
    case Input::Grip:
      return FromNumber(state.squeeze);
    case Input::Thumbstick:
      return Vec4(state.thumbstick, 0, 0);
    case Input::ThumbstickClick:
      return FromFlag(state.thumbstickClick);
    case Input::ThumbstickTouch:
      return FromFlag(state.thumbstickTouch);
    case Input::MenuButton:
      return FromFlag(state.menuButton);
    case Input::RotateButton:
      return FromFlag(state.rotateButton);
  }
  return Vec4(0);
}

// Trigger and grip count as presses although they are axes. IsTracked has the kind of a button but
// is none that a user presses, so it is never withheld.
bool IsPress(const InputAction& action, Input input) {
  const bool isButton = action.GetKind() == InputAction::Kind::Button || action.GetKind() == InputAction::Kind::Axis;
  return isButton && input != Input::IsTracked;
}

// Relies on the order of Input: everything after IsTracked up to AimRotation, which includes
// Tracking.
bool IsPose(Input input) {
  return input > Input::IsTracked && input <= Input::AimRotation;
}

}  // namespace

Devices::Devices(std::unique_ptr<XrDevice> device) : device_(std::move(device)) {
  assert(!current && "one Devices at a time");
  current = this;
  // Made once for both hands; Use exchanges the device and leaves these as they are.
  for (Hand hand : kHands)
    for (int i = 0; i < kInputCount; i++)
      actions_[static_cast<int>(hand)][i] =
          std::make_unique<InputAction>(fmt::format("{}/{}", HandName(hand), kInputs[i].name), kInputs[i].kind);
}

Devices::~Devices() {
  current = nullptr;
}

Devices& Devices::Get() {
  assert(current && "no application is running");
  return *current;
}

bool Devices::Exists() {
  return current != nullptr;
}

// The new device must not be null, as it is asked for its names at once.
void Devices::Use(std::unique_ptr<XrDevice> device) {
  // What was held is let go as when the focus is lost, so that it does not count as a click.
  isChanging_ = true;
  // Still runs on the old device, so this has to come before the exchange.
  Distribute();
  isChanging_ = false;
  device_ = std::move(device);
  Log::Info("[Devices] {} through {}", device_->HeadsetName(), device_->RuntimeName());
  DeviceChanged();
}

InputAction& Devices::Action(Hand hand, Input input) const {
  return *actions_[static_cast<int>(hand)][static_cast<int>(input)];
}

// Takes the full name with its hand, letter case included; null when none has it.
InputAction* Devices::FindAction(std::string_view name) const {
  for (const auto& hand : actions_)
    for (const auto& action : hand)
      if (action->Name() == name) return action.get();
  return nullptr;
}

void Devices::Distribute() {
  // Comes first, so that whatever reacts to the actions, and the followers, find the origin
  // already moved.
  if (const std::optional<Pose> moved = device_->TakeOriginMove()) XrOrigin::FollowTracking(*moved);
  RaiseActions();
  PoseFollower::MoveAll(*device_);
  if (const XrDevice::Placement placement = device_->TakePlacement(); placement != XrDevice::Placement::None)
    PlacementAsked(placement);
  Moved();
}

void Devices::RaiseActions() {
  bool hasFocus = HasFocus();
  for (Hand hand : kHands) {
    const ControllerState& state = device_->Controller(hand);
    bool canPress = hasFocus && state.isTracked;
    for (int i = 0; i < kInputCount; i++) {
      auto input = static_cast<Input>(i);
      bool passesOn = canPress || IsPose(input) || input == Input::IsTracked;
      const Vec4 value = passesOn ? ValueOf(input, state) : Vec4(0);
      InputAction& action = Action(hand, input);
      bool& isForOthers = isPressForOthers_[static_cast<int>(hand)][i];
      // Without focus every press is marked as meant for others. The mark outlasts the return of
      // the focus until the value drops below the release point: a trigger still held at 1 then
      // goes on feeding zero, and only the next pull counts. Losing the tracking makes the value
      // zero, which also ends the mark if there is focus.
      isForOthers = IsPress(action, input) && (!hasFocus || (isForOthers && value.x >= InputAction::kReleasePoint));
      action.Feed(isForOthers ? Vec4(0) : value);
    }
  }
}

}  // namespace engine
