#pragma once

#include <string>

#include "engine/core/Object.h"

namespace brindlow {

// The text of a controller tooltip: what a button does. Authored in assets/input/ControllerHints.xml; scenes name it:
//   triggerMessage="Show all"
class ControllerTooltipMessage : public engine::Object {
 public:
  ControllerTooltipMessage(std::string title, std::string body) : title_(std::move(title)), body_(std::move(body)) {}
  const std::string& Title() const { return title_; }
  const std::string& Body() const { return body_; }

 private:
  std::string title_;
  std::string body_;
};

}  // namespace brindlow
