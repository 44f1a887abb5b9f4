// How the arguments of calls appear in the log.
#pragma once

#include <string>
#include <type_traits>

#include <fmt/format.h>

#include "engine/math/Types.h"

namespace brindlow {

// The branches are chosen at compile time, so a type needs to support only its own one. Enums
// appear as their numbers, and a Vec3 of 1, 2.5 and 0 becomes "(1.00, 2.50, 0.00)".
template <class T>
std::string LogText(const T& value) {
  if constexpr (std::is_same_v<T, bool>) {
    return value ? "True" : "False";
  } else if constexpr (std::is_enum_v<T>) {
    return std::to_string(static_cast<int>(value));
  } else if constexpr (std::is_same_v<T, engine::Vec3>) {
    return fmt::format("({:.2f}, {:.2f}, {:.2f})", value.x, value.y, value.z);
  } else if constexpr (std::is_same_v<T, engine::Color>) {
    return fmt::format("RGBA({:.3f}, {:.3f}, {:.3f}, {:.3f})", value.r, value.g, value.b, value.a);
  } else if constexpr (std::is_base_of_v<std::string, T>) {
    return value;
  } else {
    return fmt::to_string(value);
  }
}

// The values are already strings when the pattern is applied, so a numeric specifier such as {:d}
// makes fmt throw; use plain {}.
template <class... Values>
std::string LogLine(std::string_view pattern, const Values&... values) {
  return fmt::format(fmt::runtime(pattern), LogText(values)...);
}

}  // namespace brindlow
