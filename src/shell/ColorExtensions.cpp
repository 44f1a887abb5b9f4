#include "shell/ColorExtensions.h"

#include <array>
#include <charconv>

#include <fmt/format.h>

#include "shell/DecimalText.h"

namespace brindlow::ColorExtensions {

std::string ToRGBAString(engine::Color colour) {
  const auto text = [](float value) { return DecimalText(value, 7).General(); };
  return fmt::format("{},{},{},{}", text(colour.r), text(colour.g), text(colour.b), text(colour.a));
}

std::optional<engine::Color> FromHtml(std::string_view text) {
  if (!text.starts_with('#')) return std::nullopt;
  text.remove_prefix(1);
  const bool isShort = text.size() == 3 || text.size() == 4;
  if (!isShort && text.size() != 6 && text.size() != 8) return std::nullopt;
  std::array<float, 4> channels{1, 1, 1, 1};
  const size_t digits = isShort ? 1 : 2;
  for (size_t i = 0; i * digits < text.size(); ++i) {
    int value = 0;
    const char* begin = text.data() + i * digits;
    const auto [end, error] = std::from_chars(begin, begin + digits, value, 16);
    if (error != std::errc() || end != begin + digits || value < 0) return std::nullopt;
    channels[i] = static_cast<float>(value) / (isShort ? 15 : 255);
  }
  return engine::Color{channels[0], channels[1], channels[2], channels[3]};
}

engine::Color ModifyAlpha(engine::Color colour, float newAlpha) {
  return {colour.r, colour.g, colour.b, newAlpha};
}

engine::Color Lighter(engine::Color colour) {
  return {colour.r * 1.75f, colour.g * 1.75f, colour.b * 1.75f, colour.a * 1.75f};
}

}  // namespace brindlow::ColorExtensions
