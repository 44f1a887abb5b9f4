/*
 * Checks typed names and puts a date at their end or takes it off again. RemoveDate undoes
 * AddDate: it looks at the last ten characters alone and cuts them off only if they form a real
 * calendar date.
 */
#include "collaboration/sessions/lobby/SessionNames.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <chrono>

#include <fmt/format.h>

#include "engine/data/DateTime.h"
#include "engine/data/Text.h"

namespace brindlow::SessionNames {

namespace {

constexpr size_t kSuffixLength = 10;

// The whole text has to be a number: "05" gives 5, while "5a", "-5" and an empty text give none.
std::optional<unsigned> Digits(std::string_view text) {
  unsigned number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

// Expects exactly kSuffixLength characters: an underscore, two for the day, three for the month
// and four for the year.
bool IsDateSuffix(std::string_view suffix) {
  static constexpr std::array<std::string_view, 12> kMonths{"Jan", "Feb", "Mar", "Apr", "May", "Jun",
                                                            "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};
  const auto day = Digits(suffix.substr(1, 2)), year = Digits(suffix.substr(6));
  const auto month = std::ranges::find(kMonths, suffix.substr(3, 3));
  if (suffix[0] != '_' || !day || !year || month == kMonths.end()) return false;
  // Rejects days that the month doesn't have: "_29Feb2024" passes and "_29Feb2026" doesn't.
  return (std::chrono::year(static_cast<int>(*year)) / static_cast<int>(month - kMonths.begin() + 1) / *day).ok();
}

}  // namespace

std::optional<std::string> ValidateCustomName(std::string_view name, std::string_view label) {
  if (name.empty()) return fmt::format("{} can not be empty", label);
  // The explicit length keeps the null character in the set; without it the text would end after
  // the slash.
  constexpr std::string_view kForbiddenInFileNames("/\0", 2);
  const size_t at = name.find_first_of(kForbiddenInFileNames);
  if (at == std::string_view::npos) return std::nullopt;
  return fmt::format("{} can not contain the \"{}\" character", label, name[at]);
}

std::string AddDate(const std::string& name) {
  return name.empty() ? name : name + "_" + engine::DateText(engine::DateTime::Now(), "ddMMMyyyy");
}

std::string RemoveDate(const std::string& name) {
  // A name that is nothing but a date, such as "_05Mar2026", stays whole instead of becoming
  // empty.
  if (name.size() <= kSuffixLength) return name;
  const size_t at = name.size() - kSuffixLength;
  return IsDateSuffix(std::string_view(name).substr(at)) ? name.substr(0, at) : name;
}

}  // namespace brindlow::SessionNames
