#pragma once

#include <optional>
#include <string>

namespace brindlow {

// The result of a platform call. An empty error means success; otherwise it is a sentence for the user.
template <class T>
struct Reply {
  std::optional<T> Result;
  std::string Error;

  explicit operator bool() const { return Result.has_value(); }
};

}  // namespace brindlow
