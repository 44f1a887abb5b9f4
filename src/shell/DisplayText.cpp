/*
 * Formats sizes, dates, durations and numbers for display, rescales values and finds free names
 * for new list entries. The functions share no state. Sizes and dates rely on the engine's text
 * helpers, while ShortDecimalText and the time display use fmt's plain formats, which ignore the
 * locale.
 */
#include "shell/DisplayText.h"

#include <algorithm>
#include <cmath>

#include <fmt/format.h>

#include "engine/data/DateTime.h"
#include "engine/data/Text.h"

namespace brindlow {

namespace {

std::string_view OrdinalSuffix(int day) {
  // 11, 12 and 13 would get "st", "nd" and "rd" by their last digit.
  if (day >= 11 && day <= 14) return "th";
  switch (day % 10) {
    case 1:
      return "st";
    case 2:
      return "nd";
    case 3:
      return "rd";
    default:
      return "th";
  }
}

}  // namespace

std::string LongExtensions::ToSizeString(int64_t bytes) {
  if (bytes == 0) return "";
  if (bytes < 1024) return engine::GroupedNumber(bytes) + " bytes";
  // Integer division drops the started kilobyte, so 1,535 bytes count as 1 KB.
  const float kilobytes = static_cast<float>(bytes / 1024);
  if (bytes < 1024 * 1024) return engine::GroupedNumber(kilobytes) + " KB";
  float amount = kilobytes / 1024;
  for (const char* unit : {" MB", " GB"}) {
    if (amount < 1024) return engine::GroupedNumber(amount) + unit;
    amount /= 1024;
  }
  return engine::GroupedNumber(amount) + " TB";
}

std::string DateTimeExtensions::ToDateText(const engine::DateTime& time) {
  const int day = time.Split().day;
  return fmt::format("{} {}{} {}", engine::DateText(time, "MMMM"), day, OrdinalSuffix(day),
                     engine::DateText(time, "yyyy"));
}

std::string DateTimeExtensions::ToDateTimeText(const engine::DateTime& time) {
  return ToDateText(time) + ", " + engine::DateText(time, engine::DateStyle::ShortTime);
}

float FloatExtensions::Remap(float value, float inputMin, float inputMax, float outputMin, float outputMax) {
  // The input limits must differ, as their distance is the divisor. 5 in 0 to 10 becomes 150 in
  // 100 to 200.
  return (value - inputMin) / (inputMax - inputMin) * (outputMax - outputMin) + outputMin;
}

std::string ShortDecimalText(double value, int mostDecimals) {
  std::string text = fmt::format("{:.{}f}", value, mostDecimals);
  // Without this test, "100" printed with no decimals would lose its zeros.
  if (text.find('.') != std::string::npos) {
    text.erase(text.find_last_not_of('0') + 1);
    if (text.ends_with('.')) text.pop_back();
  }
  // -0.001 with two decimals has been trimmed from "-0.00" to "-0" by now.
  return text == "-0" ? "0" : text;
}

std::string VantorHelpers::GetTimeDisplayString(double timeInSeconds) {
  // Rounding comes before the split, so 59.9996 seconds give "1:00.000" and not "0:60.000". The
  // sign is dropped.
  const int64_t milliseconds = std::llround(std::abs(timeInSeconds) * 1000);
  return fmt::format("{}:{:02}.{:03}", milliseconds / 60'000, milliseconds / 1000 % 60, milliseconds % 1000);
}

std::string VantorHelpers::GetNextAvailableName(const std::string& nameTemplate,
                                                std::span<const std::string> currentNames) {
  // Ends after at most one try more than there are names, since they can't take all those numbers.
  // With two names, one of them "Path 3", the result is "Path 4".
  for (size_t number = currentNames.size() + 1;; ++number) {
    const std::string name = fmt::format("{} {}", nameTemplate, number);
    const auto isSame = [lowerCase = engine::ToLower(name)](const std::string& other) {
      return engine::ToLower(other) == lowerCase;
    };
    if (std::none_of(currentNames.begin(), currentNames.end(), isSame)) return name;
  }
}

}  // namespace brindlow
