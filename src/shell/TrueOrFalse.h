#pragma once

namespace brindlow {

// A flag as the platform, the preferences, stored files and the log spell it.
constexpr const char* TrueOrFalse(bool flag) {
  return flag ? "True" : "False";
}

}  // namespace brindlow
