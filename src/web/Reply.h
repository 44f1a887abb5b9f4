#pragma once

#include <optional>
#include <string>

namespace brindlow {

// What a platform call has brought: a result, or none and mostly a sentence for the user. The sentence may be
// missing, so look at the result.
template <class T>
struct Reply {
  std::optional<T> Result;
  std::string Error;

  explicit operator bool() const { return Result.has_value(); }
};

}  // namespace brindlow
