// Texts and numbers in UTF-8, in two families. Files and wire use the invariant functions, the same
// on every machine; what people read and sort uses those that follow the current culture.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class DateTime;

// Invariant ----------------------------------------------------------------------------------

std::string NumberText(float value);  // the shortest that reads back to the same value; INF, -INF, NaN
std::string NumberText(double value);
std::string NumberText(int64_t value);
inline std::string NumberText(int value) {
  return NumberText(static_cast<int64_t>(value));
}
void AppendNumber(std::string& text, float value);
void AppendNumber(std::string& text, double value);
void AppendNumber(std::string& text, int64_t value);
void AppendNumber(std::string& text, uint64_t value);

// The whole text, white space around it aside, as a number; none for anything else.
std::optional<float> ParseFloat(std::string_view text);
std::optional<double> ParseDouble(std::string_view text);
std::optional<int32_t> ParseInt(std::string_view text);
std::optional<int64_t> ParseInt64(std::string_view text);
std::optional<uint64_t> ParseUInt64(std::string_view text);
// "true" or "false" in any letter case.
std::optional<bool> ParseBool(std::string_view text);

std::string_view Trim(std::string_view text);                                // white space at both ends
std::vector<std::string_view> Split(std::string_view text, char separator);  // empty pieces kept
bool EqualIgnoringCase(std::string_view a, std::string_view b);              // letter by letter, all scripts
std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);
int CharacterCount(std::string_view text);  // code points

std::string Base64(std::string_view bytes);
std::optional<std::string> ParseBase64(std::string_view text);  // white space is skipped

// Culture-aware ------------------------------------------------------------------------------

// The culture of the user's environment unless set, as "de-DE"; an unknown one gives the root's rules.
void SetCulture(std::string_view name);
std::string CultureName();

// Order for people: below, at or above 0. "a" < "B" < "c", "é" beside "e".
int Compare(std::string_view a, std::string_view b);
bool ContainsIgnoringCase(std::string_view text, std::string_view part);  // an empty part is always found

std::string GroupedNumber(double value, int decimals = 0);  // "12,345.68", halves away from zero
std::string PlainNumber(double value, int maxDecimals);     // "12345.68", without trailing zeros
std::optional<double> ParseUserNumber(std::string_view text);

enum class DateStyle { ShortDate, LongDate, ShortTime, LongTime, ShortDateTime, LongDateTime };
std::string DateText(const DateTime& time, DateStyle style);
// By a pattern of letters: "ddMMMyy-HHmmss", "MMMM".
std::string DateText(const DateTime& time, std::string_view pattern);
std::optional<DateTime> ParseUserDate(std::string_view text);

}  // namespace engine
