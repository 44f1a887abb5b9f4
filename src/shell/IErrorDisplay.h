#pragma once

#include <functional>
#include <string>

namespace brindlow {

// Shows errors to the user.
class IErrorDisplay {
 public:
  virtual ~IErrorDisplay() = default;
  // Runs at every close until replaced.
  virtual void SetCloseAction(std::function<void()> onClose) = 0;
  // With `forceActiveRecursively` also switches on the panel's ancestors.
  virtual void ShowError(const std::string& title, const std::string& message, bool forceActiveRecursively = false) = 0;
};

}  // namespace brindlow
