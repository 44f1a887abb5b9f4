#pragma once

#include <algorithm>
#include <string>

namespace brindlow {

// The longest beginning that fits into so many bytes, without splitting a UTF-8 character.
inline std::string CutText(const std::string& text, size_t maxBytes) {
  size_t length = std::min(text.size(), maxBytes);
  while (length > 0 && (text[length] & 0xC0) == 0x80) --length;
  return text.substr(0, length);
}

}  // namespace brindlow
