#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/devices/InputAction.h"

namespace brindlow {

// Refers to an input action: its own one, or by name one that the devices raise, such as "Right/Trigger".
class InputActionProperty {
 public:
  InputActionProperty() = default;
  explicit InputActionProperty(std::string name) : name_(std::move(name)) {}
  explicit InputActionProperty(std::shared_ptr<engine::InputAction> action) : direct_(std::move(action)) {}

  engine::InputAction* Action() const;  // none when there is none of that name
  engine::InputAction* DirectAction() const { return direct_.get(); }
  const std::string& Reference() const { return name_; }

 private:
  std::string name_;
  std::shared_ptr<engine::InputAction> direct_;
};

// In scenes: the name.
bool FromText(std::string_view text, InputActionProperty& value);
void AppendText(std::string& text, const InputActionProperty& value);

}  // namespace brindlow
