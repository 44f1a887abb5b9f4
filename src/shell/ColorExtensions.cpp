/*
 * Turns colours into text and back, and makes changed copies of them. Output goes through
 * DecimalText at seven significant digits, while input is brought to the long form before the
 * engine's hex parser judges it.
 */
#include "shell/ColorExtensions.h"

#include <fmt/format.h>

#include "engine/data/HexColor.h"
#include "shell/DecimalText.h"

namespace brindlow::ColorExtensions {

std::string ToRGBAString(engine::Color colour) {
  const auto text = [](float value) { return DecimalText(value, 7).General(); };
  return fmt::format("{},{},{},{}", text(colour.r), text(colour.g), text(colour.b), text(colour.a));
}

std::optional<engine::Color> FromHtml(std::string_view text) {
  const bool isShort = text.size() == 4 || text.size() == 5;  // "#12F" is "#1122FF"
  std::string full;
  // Doubles each character but the '#', so "#12F8" becomes "#1122FF88"; a text of another length
  // passes unchanged.
  for (const char letter : text) full.append(isShort && letter != '#' ? 2 : 1, letter);
  return engine::ParseHexColor(full);
}

engine::Color ModifyAlpha(engine::Color colour, float newAlpha) {
  return {colour.r, colour.g, colour.b, newAlpha};
}

engine::Color Lighter(engine::Color colour) {
  return {colour.r * 1.75f, colour.g * 1.75f, colour.b * 1.75f, colour.a * 1.75f};
}

}  // namespace brindlow::ColorExtensions
