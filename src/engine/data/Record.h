// For the headers of classes with a field table. The table itself stands in the source file, see
// engine/data/Fields.h.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <string_view>

namespace engine {

struct Field;
struct RecordClass;

// Registers classes that are made by name: those derived from another record, and components.
struct RecordRegistration {
  constexpr RecordRegistration(const RecordClass& record, bool byName) {
    if (byName) Add(record);
  }
  explicit constexpr RecordRegistration(bool) {}  // done elsewhere
  static void Add(const RecordClass& record);
};

struct EnumValue {
  std::string_view name;
  int64_t value;
};

namespace detail {

constexpr std::string_view LastName(std::string_view name) {
  const size_t colon = name.rfind(':');
  return colon == name.npos ? name : name.substr(colon + 1);
}
constexpr std::string_view NameOr(std::string_view name, std::string_view given = {}) {
  return given.empty() ? LastName(name) : given;
}

// Pairs the names of a list as the preprocessor gives it ("A, B, C") with its values.
template <class E, size_t N>
constexpr std::array<EnumValue, N> PairNames(std::string_view names, const E (&values)[N]) {
  std::array<EnumValue, N> pairs{};
  for (size_t i = 0; i < N; ++i) {
    const size_t end = names.find(',');
    pairs[i] = {names.substr(0, end), static_cast<int64_t>(values[i])};
    names.remove_prefix(end == names.npos ? names.size() : end + 1);
    while (names.starts_with(' ')) names.remove_prefix(1);
  }
  return pairs;
}

template <class E>
inline constexpr auto kEnumValues = EnumValuesOf(E{});

}  // namespace detail

template <class E>
constexpr std::string_view EnumText(E value) {
  for (const EnumValue& known : detail::kEnumValues<E>)
    if (known.value == static_cast<int64_t>(value)) return known.name;
  return {};
}

template <class E>
constexpr std::optional<E> ParseEnum(std::string_view name) {
  for (const EnumValue& known : detail::kEnumValues<E>)
    if (known.name == name) return static_cast<E>(known.value);
  return std::nullopt;
}

}  // namespace engine

// In the class: `RECORD(Step);`, or `RECORD(ProjectFolder, "Folder");` when files call it otherwise.
// What follows is public.
#define RECORD(Class, ...)                                                                                     \
 public:                                                                                                       \
  using RecordSelf = Class;                                                                                    \
  static constexpr std::string_view kRecordName = ::engine::detail::NameOr(#Class __VA_OPT__(, ) __VA_ARGS__); \
  static const ::engine::RecordClass kClass;                                                                   \
  static const ::engine::Field kFields[];                                                                      \
  [[maybe_unused]] static const ::engine::RecordRegistration kRegistration

// After an enumeration, outside of classes: `ENUM_NAMES(SortType, NameAsc, NameDes)`. Files, scenes
// and EnumText name its values so.
#define ENUM_NAMES(Type, ...)                                 \
  constexpr auto EnumValuesOf(Type) {                         \
    using enum Type;                                          \
    constexpr Type values[] = {__VA_ARGS__};                  \
    return ::engine::detail::PairNames(#__VA_ARGS__, values); \
  }
