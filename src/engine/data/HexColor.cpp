/*
 * Reads the digits as one number and takes the channels from its bytes, each scaled from 0..255 to
 * 0..1.
 */
#include "engine/data/HexColor.h"

#include <charconv>

namespace engine {

std::optional<Color> ParseHexColor(std::string_view text) {
  if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return std::nullopt;
  uint32_t digits;
  const char* const end = text.data() + text.size();
  if (std::from_chars(text.data() + 1, end, digits, 16).ptr != end) return std::nullopt;
  // Without alpha the color is opaque: "#ff8000" becomes ff8000ff, that is about 1, 0.502, 0 and
  // 1.
  if (text.size() == 7) digits = digits << 8 | 255;
  const auto channel = [&](int shift) { return static_cast<float>(digits >> shift & 255) / 255; };
  return Color{channel(24), channel(16), channel(8), channel(0)};
}

}  // namespace engine
