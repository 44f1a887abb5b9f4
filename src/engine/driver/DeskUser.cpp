/*
 * Turns requests about hands and buttons into window events for a desktop device, with one mouse
 * and a keyboard serving two hands. Buttons, thumbstick and changes of hand pass through Do, which
 * hands over the event and runs frames until the device has no events left. Mouse movement is
 * handed over without a frame of its own. Which hand is in use and which keys are held is asked of
 * the device and the keyboard each time.
 */
#include "engine/driver/DeskUser.h"

#include "engine/devices/Keyboard.h"

namespace engine {
namespace {

using Kind = WindowEvent::Kind;

constexpr float kLeastPush = 0.3f;  // of a thumbstick, that is worth a key

const char* KeyOf(Driver::Button button) {
  switch (button) {
    case Driver::Button::Grip:
      return "G";
    case Driver::Button::Menu:
      return "M";
    case Driver::Button::Rotate:
      return "R";
    default:
      return "X";
  }
}

}  // namespace

DeskUser::DeskUser(DesktopDevice& device, std::function<void(const WindowEvent&)> handle,
                   std::function<void()> runFrame)
    : device_(device), handle_(std::move(handle)), runFrame_(std::move(runFrame)) {
  device_.SetScripted(false);
}

DeskUser::~DeskUser() {
  // Doesn't go through Do, so runFrame_ isn't called: an exception that left this destructor would
  // end the process.
  handle_({.kind = Kind::FocusLost});
  device_.SetScripted(true);
}

// A press or release takes effect in a frame of its own.
void DeskUser::Do(const WindowEvent& event) {
  handle_(event);
  while (device_.HasEvents()) runFrame_();
}

void DeskUser::SetKey(const std::string& key, bool isDown) {
  Do({.kind = isDown ? Kind::KeyDown : Kind::KeyUp, .text = key});
}

void DeskUser::Take(Hand hand) {
  if (device_.HandInUse() == hand) return;
  SetKey("Left Ctrl", hand == Hand::Left);
  // The device decides whether Ctrl changes the hand, so ask it again after the key's frames have
  // run.
  if (device_.HandInUse() != hand)
    throw DriverFailure(
        fmt::format("the mouse can't be the {} hand now: the other one holds a button, or a dialog or "
                    "field has the keys",
                    hand == Hand::Left ? "left" : "right"));
}

void DeskUser::MoveMouse(Vec3 point) {
  const std::optional<Vec2> place = device_.PlaceInWindow(point);
  // mouse_ starts at (-1, -1), which lets a first move to (0, 0) through.
  if (!place || glm::distance(*place, mouse_) < 1e-5f) return;
  mouse_ = *place;
  handle_({.kind = Kind::MouseMoved, .point = mouse_});
}

// While the mouse is the right hand, the menu's two buttons on the left controller have keys of their own.
void DeskUser::SetButton(Driver::Button button, Hand hand, bool isDown) {
  const bool isTrigger = button == Driver::Button::Trigger;
  if (hand == Hand::Left && (isTrigger || button == Driver::Button::Menu)) {
    const char* key = isTrigger ? "Tab" : "Escape";
    // A press goes by the hand in use, a release by the key that is held. If Tab went down and the
    // mouse then became the left hand, the release still lifts Tab.
    if (isDown ? device_.HandInUse() == Hand::Right : Keyboard::Get().IsHeld(key)) return SetKey(key, isDown);
  }
  if (isDown) Take(hand);
  if (!isTrigger) return SetKey(KeyOf(button), isDown);
  Do({.kind = isDown ? Kind::MouseDown : Kind::MouseUp, .button = WindowEvent::kLeft});
}

void DeskUser::PushThumbstick(Vec2 value, Hand hand) {
  if (value != Vec2(0)) Take(hand);
  const std::pair<const char*, float> keys[] = {
      {"Right", value.x}, {"Left", -value.x}, {"Up", value.y}, {"Down", -value.y}};
  // With (0.5, -0.2) just "Right" goes down, as 0.2 stays below the limit. Keys that are already
  // right get no event, and (0, 0) lifts what is held.
  for (const auto& [key, push] : keys)
    if (const bool isDown = push > kLeastPush; isDown != Keyboard::Get().IsHeld(key)) SetKey(key, isDown);
}

void DeskUser::TurnWheel(Vec2 lines) {
  Do({.kind = Kind::Wheel, .movement = lines});
}

void DeskUser::Raise(Hand hand, bool isRaised) {
  if (device_.HandInUse() == hand) Take(hand == Hand::Left ? Hand::Right : Hand::Left);
  if (device_.RaisesOtherHand() == isRaised) return;
  SetKey("L", true);
  SetKey("L", false);
}

}  // namespace engine
