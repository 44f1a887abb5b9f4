/*
 * Turns window events into two sets of key names: those held down, and those that have gone down
 * since BeginFrame last emptied that set. Buttons are looked up in a small table and answered from
 * the same sets, so one counts as down as soon as one of its keys does.
 */
#include "engine/devices/Keyboard.h"

#include "engine/devices/WindowEvent.h"

namespace engine {
namespace {

struct VirtualButton {
  std::string_view name;
  std::string_view keys[2];
};

constexpr VirtualButton kButtons[] = {
    {"Fullscreen Toggle", {"F11"}},
    {"Fullscreen Toggle Alt", {"Left Alt", "Right Alt"}},
    {"Fullscreen Toggle Enter", {"Return", "Keypad Enter"}},
};

template <class Test>
bool AnyKey(std::string_view button, Test&& test) {
  // A button with a single key leaves its second place empty, and that place is skipped.
  for (const VirtualButton& each : kButtons)
    if (each.name == button)
      for (std::string_view key : each.keys)
        if (!key.empty() && test(key)) return true;
  return false;
}

}  // namespace

Keyboard& Keyboard::Get() {
  static Keyboard keyboard;
  return keyboard;
}

bool Keyboard::IsButtonHeld(std::string_view button) const {
  return AnyKey(button, [&](std::string_view key) { return IsHeld(key); });
}

bool Keyboard::ButtonWentDown(std::string_view button) const {
  return AnyKey(button, [&](std::string_view key) { return WentDown(key); });
}

void Keyboard::Handle(const WindowEvent& event) {
  switch (event.kind) {
    case WindowEvent::Kind::KeyDown:
      // A repeated KeyDown for a key already held inserts nothing, so holding it counts as one
      // press.
      if (held_.insert(event.text).second) pressed_.insert(event.text);
      break;
    case WindowEvent::Kind::KeyUp:
      held_.erase(event.text);
      break;
    case WindowEvent::Kind::FocusLost:
      held_.clear();
      break;
    default:
      break;
  }
}

}  // namespace engine
