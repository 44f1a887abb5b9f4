#pragma once

#include <string>
#include <string_view>

#include "engine/data/DataError.h"
#include "engine/data/FieldType.h"

namespace engine {

// JSON by the names of the members: unknown ones are skipped, absent and null ones leave what the
// record's constructor set. A text member also takes a number or flag as its text. Throws DataError
// for what is no JSON or no object (no array, for a list), and for values that don't fit.
template <class T>
T ReadJson(std::string_view text);

// Members in the order of the table, all of them; `indent` spaces a level, or one line.
template <class T>
std::string WriteJson(const T& value, int indent = -1);

namespace detail {
void ReadJsonValue(const FieldType& type, void* value, std::string_view text);
std::string WriteJsonValue(const FieldType& type, const void* value, int indent);
}  // namespace detail

template <class T>
T ReadJson(std::string_view text) {
  T value{};
  detail::ReadJsonValue(detail::kFieldType<T>, &value, text);
  return value;
}

template <class T>
std::string WriteJson(const T& value, int indent) {
  return detail::WriteJsonValue(detail::kFieldType<T>, &value, indent);
}

}  // namespace engine
