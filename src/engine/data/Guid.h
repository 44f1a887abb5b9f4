#pragma once

#include <array>
#include <compare>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// A 128-bit id. A new one is empty: all zero.
struct Guid {
  static constexpr std::string_view kTextName = "guid";  // of a list's items in files
  std::array<uint8_t, 16> bytes{};                       // in the order of the text

  static Guid New();  // random
  // With hyphens or without, in braces, parentheses or bare, any letter case.
  static std::optional<Guid> Parse(std::string_view text);

  bool IsEmpty() const { return *this == Guid(); }
  std::string ToText() const;  // 36 characters, lower case with hyphens

  friend auto operator<=>(const Guid&, const Guid&) = default;
};

bool FromText(std::string_view text, Guid& guid);
void AppendText(std::string& text, const Guid& guid);

}  // namespace engine

template <>
struct std::hash<engine::Guid> {
  size_t operator()(const engine::Guid& guid) const noexcept;
};
