/*
 * Finds the action anew at each call, its own one before a named one; as text only the name is
 * kept, never an action held directly.
 */
#include "input/gestures/InputActionProperty.h"

#include "engine/devices/Devices.h"

namespace brindlow {

engine::InputAction* InputActionProperty::Action() const {
  if (direct_) return direct_.get();
  return engine::Devices::Exists() && !name_.empty() ? engine::Devices::Get().FindAction(name_) : nullptr;
}

bool FromText(std::string_view text, InputActionProperty& value) {
  value = InputActionProperty(std::string(text));
  return true;
}

void AppendText(std::string& text, const InputActionProperty& value) {
  text += value.Reference();
}

}  // namespace brindlow
