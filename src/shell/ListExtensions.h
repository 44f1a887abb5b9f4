// Small helpers for lists, maps and enumerations.
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Record.h"

namespace brindlow {

namespace StringArrayExtensions {

// The value for `key` among entries such as "Gender = Male"; the key's letter case doesn't matter. Empty when there is
// none.
std::string ValueForKey(std::span<const std::string> keyValueArray, std::string_view key);

}  // namespace StringArrayExtensions

namespace CollectionExtensions {

std::string ToCSV(std::span<const std::string> texts);  // joined by ",", nothing escaped
std::string First(std::span<const std::string> texts);  // empty when there is none

// Keeps a list of what was used last, the latest at its end and at most `limit` long.
void Append(std::vector<std::string>& list, const std::string& value, size_t limit);

}  // namespace CollectionExtensions

namespace DictionaryExtensions {

// The key of the first entry with that value; false, and a default key, when there is none.
template <class Map, class Key, class Value>
bool TryGetKeyForValue(const Map& dictionary, const Value& value, Key& key) {
  for (const auto& [entryKey, entryValue] : dictionary) {
    if (!(entryValue == value)) continue;
    key = entryKey;
    return true;
  }
  key = Key();
  return false;
}

}  // namespace DictionaryExtensions

namespace EnumExtensions {

int64_t NextValue(std::span<const engine::EnumValue> values, int64_t value);

// The value after this one by number; the smallest after the largest.
template <class Enum>
Enum NextEnumValue(Enum value) {
  return static_cast<Enum>(NextValue(engine::detail::kEnumValues<Enum>, static_cast<int64_t>(value)));
}

}  // namespace EnumExtensions

}  // namespace brindlow
