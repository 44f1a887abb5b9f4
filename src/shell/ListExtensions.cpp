/*
 * Looks up key-value texts, joins lists, keeps a list of recent entries and steps through
 * enumeration values. The functions share no state; NextValue does the work for the NextEnumValue
 * template.
 */
#include "shell/ListExtensions.h"

#include <algorithm>

#include <fmt/ranges.h>

#include "engine/data/Text.h"

namespace brindlow {

std::string StringArrayExtensions::ValueForKey(std::span<const std::string> keyValueArray, std::string_view key) {
  for (const std::string& entry : keyValueArray) {
    const std::vector<std::string_view> parts = engine::Split(entry, '=');
    // The first entry with the key decides, even if it has no '=' and so gives an empty text.
    if (engine::EqualIgnoringCase(engine::Trim(parts[0]), key))
      return parts.size() > 1 ? std::string(engine::Trim(parts[1])) : "";
  }
  return "";
}

std::string CollectionExtensions::ToCSV(std::span<const std::string> texts) {
  return fmt::format("{}", fmt::join(texts, ","));
}

std::string CollectionExtensions::First(std::span<const std::string> texts) {
  return texts.empty() ? "" : texts[0];
}

void CollectionExtensions::Append(std::vector<std::string>& list, const std::string& value, size_t limit) {
  if (value.empty()) return;
  const auto found = std::find(list.begin(), list.end(), value);
  if (found != list.end()) {
    // Moves the value to the end and keeps the others in order: A, B, C with A used again becomes
    // B, C, A.
    std::rotate(found, found + 1, list.end());
    return;
  }
  // The oldest entry is at the front, so it makes room.
  if (list.size() >= limit && !list.empty()) list.erase(list.begin());
  list.push_back(value);
}

int64_t EnumExtensions::NextValue(std::span<const engine::EnumValue> values, int64_t value) {
  int64_t smallest = std::numeric_limits<int64_t>::max();
  int64_t next = smallest;
  bool isDefined = false;
  for (const engine::EnumValue& candidate : values) {
    smallest = std::min(smallest, candidate.value);
    if (candidate.value > value) next = std::min(next, candidate.value);
    isDefined |= candidate.value == value;
  }
  // The values needn't be sorted. Among 1, 5 and 2, the value 2 leads to 5, while 5 wraps round to
  // 1, as does an undefined 3.
  return isDefined && next != std::numeric_limits<int64_t>::max() ? next : smallest;
}

}  // namespace brindlow
