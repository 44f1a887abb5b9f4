/*
 * Splits queries and forms into named values and looks these up by name. Both parsers share one
 * loop and differ only in how they decode a value.
 */
#include "Request.h"

#include "Text.h"

namespace platform {
namespace {

// Splits before it decodes, so an escaped "&" or "=" stays inside its value. "a=b&&c" gives "a"
// the value "b" and "c" an empty one: the empty pair is skipped.
template <typename Decode>
Values Parse(std::string_view text, Decode decode) {
  Values values;
  while (!text.empty()) {
    const size_t end = std::min(text.find('&'), text.size());
    const std::string_view pair = text.substr(0, end);
    text.remove_prefix(std::min(end + 1, text.size()));
    if (pair.empty()) continue;
    const size_t equals = std::min(pair.find('='), pair.size());
    const std::string name = Unescaped(pair.substr(0, equals), true);
    values.Add(name, decode(name, pair.substr(std::min(equals + 1, pair.size()))));
  }
  return values;
}

}  // namespace

bool Values::Has(std::string_view name) const {
  return std::ranges::any_of(values_, [&](const auto& value) { return EqualIgnoringCase(value.first, name); });
}

const std::string& Values::operator[](std::string_view name) const {
  // Static, so that the reference returned for a missing name outlives the call.
  static const std::string kNone;
  const auto found =
      std::ranges::find_if(values_, [&](const auto& value) { return EqualIgnoringCase(value.first, name); });
  return found == values_.end() ? kNone : found->second;
}

std::vector<std::string> Values::All(std::string_view name) const {
  std::vector<std::string> all;
  for (const auto& [key, value] : values_) {
    if (EqualIgnoringCase(key, name)) all.push_back(value);
  }
  return all;
}

Values ParseQuery(std::string_view query) {
  return Parse(query, [](const std::string&, std::string_view value) { return Unescaped(value); });
}

Values ParseForm(std::string_view form) {
  return Parse(form, [](const std::string& name, std::string_view value) {
    // The name arrives decoded, so an escaped spelling of these two is recognized as well.
    const bool plusIsPlus = EqualIgnoringCase(name, "Email") || EqualIgnoringCase(name, "ValidTo");
    return Unescaped(value, !plusIsPlus);
  });
}

}  // namespace platform
