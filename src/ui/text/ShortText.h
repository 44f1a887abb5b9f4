#pragma once

#include <string>
#include <string_view>

namespace brindlow {

// As much of a text as a message has room for, whatever was sent: a longer one ends with "…".
std::string ShortText(std::string_view text, size_t mostCharacters = 600, size_t mostLines = 14);

}  // namespace brindlow
