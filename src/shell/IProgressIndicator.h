#pragma once

#include <functional>
#include <string>

namespace brindlow {

// Shows the progress of long work. The cancel button appears only with a callback.
class IProgressIndicator {
 public:
  virtual ~IProgressIndicator() = default;
  virtual std::string Message() const = 0;
  virtual void ShowProgress(const std::string& message, std::function<void()> cancelCallback = nullptr,
                            bool forceActiveRecursively = false) = 0;
  virtual void SetProgress(float value, bool forceActiveRecursively = false) = 0;  // 0..; 1 or more ends the display
};

}  // namespace brindlow
