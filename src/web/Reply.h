#pragma once

#include <optional>
#include <string>

namespace brindlow {

// The result of a platform call, or none and a sentence for the user. That may be empty: only the result tells
// of success.
template <class T>
struct Reply {
  std::optional<T> Result;
  std::string Error;

  explicit operator bool() const { return Result.has_value(); }
};

}  // namespace brindlow
