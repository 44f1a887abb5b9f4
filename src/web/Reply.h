#pragma once

#include <optional>
#include <string>

namespace brindlow {

// The result of a platform call, or none and an error text for the user. As that may be empty, test the result for
// success.
template <class T>
struct Reply {
  std::optional<T> Result;
  std::string Error;

  explicit operator bool() const { return Result.has_value(); }
};

}  // namespace brindlow
