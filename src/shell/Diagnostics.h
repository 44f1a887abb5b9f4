#pragma once

#include <atomic>
#include <exception>
#include <string>

#include <fmt/format.h>

#include "engine/core/Log.h"

namespace brindlow {

// Detail that is logged only while the client preference "VerboseDebug" asks for it. Any thread.
class VerboseDebug {
 public:
  static void SetVerboseMode(bool isVerbose) { isVerbose_ = isVerbose; }
  static bool IsVerbose() { return isVerbose_; }

  template <class... Args>
  static void Log(fmt::format_string<Args...> text, Args&&... args) {
    if (isVerbose_) engine::Log::Info(text, std::forward<Args>(args)...);
  }

 private:
  static inline std::atomic<bool> isVerbose_ = false;
};

namespace ExceptionExtensions {

// The messages of the error and of those nested in it, innermost first, joined by "|".
std::string AllMessages(const std::exception& error);

}  // namespace ExceptionExtensions

}  // namespace brindlow
