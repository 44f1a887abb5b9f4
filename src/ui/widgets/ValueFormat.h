#pragma once

#include <string>
#include <string_view>

namespace brindlow {

// Puts a number into an authored text: "{0:N0}MB" gives "1,250MB", "{0:F1} °" gives "12.5 °", "{0}" all its
// decimals. As people read it, in the current culture.
std::string FormatValue(std::string_view format, double value);

}  // namespace brindlow
