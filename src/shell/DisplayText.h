// Numbers, sizes, dates and times as people read them, in the current culture unless noted.
#pragma once

#include <cstdint>
#include <span>
#include <string>

namespace engine {
class DateTime;
}

namespace brindlow {

namespace LongExtensions {

std::string ToSizeString(int64_t bytes);  // "1,023 KB"; empty for 0

}  // namespace LongExtensions

namespace DateTimeExtensions {

std::string ToDateText(const engine::DateTime& time);      // "May 22nd 2024"
std::string ToDateTimeText(const engine::DateTime& time);  // "May 22nd 2024, 08:15"

}  // namespace DateTimeExtensions

namespace FloatExtensions {

float Remap(float value, float inputMin, float inputMax, float outputMin, float outputMax);  // not clamped

}  // namespace FloatExtensions

std::string ShortDecimalText(double value, int mostDecimals);  // "12.5", "12": with a point in every culture

namespace VantorHelpers {

std::string GetTimeDisplayString(double timeInSeconds);  // "1:15.432", after an hour "61:15.432"

// "Path 3": the template and the first free number, from the list's count plus one upwards. "path 3" isn't free.
std::string GetNextAvailableName(const std::string& nameTemplate, std::span<const std::string> currentNames);

}  // namespace VantorHelpers

}  // namespace brindlow
