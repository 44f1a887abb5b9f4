#pragma once

#include <functional>
#include <string>

namespace brindlow {

// Shows errors to the user.
class IErrorDisplay {
 public:
  virtual ~IErrorDisplay() = default;
  // `onClose` belongs to this message alone and runs once, after the user has closed it. Closing should seldom do more
  // than that: never leave a session, or what the user is working on. With `forceActiveRecursively` the panel's
  // ancestors are switched on too.
  virtual void ShowError(const std::string& title, const std::string& message, std::function<void()> onClose = nullptr,
                         bool forceActiveRecursively = true) = 0;
};

}  // namespace brindlow
