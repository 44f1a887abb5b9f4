/*
 * Copies an authored text and writes the number in place of each complete placeholder; the letter
 * inside picks the style, and anything but N or F gives the plain number.
 */
#include "ui/widgets/ValueFormat.h"

#include "engine/data/Text.h"

using namespace engine;

namespace brindlow {

namespace {

std::string Written(std::string_view kind, double value) {
  // Digits after the letter are the decimals, held to 0 to 9: "F12" gives 9, a bare "N" gives 2.
  const int decimals = kind.size() > 1 ? std::clamp(ParseInt(kind.substr(1)).value_or(2), 0, 9) : 2;
  if (kind.starts_with('N') || kind.starts_with('n')) return GroupedNumber(value, decimals);
  if (kind.starts_with('F') || kind.starts_with('f')) return fmt::format("{:.{}f}", value, decimals);
  return PlainNumber(value, 7);
}

}  // namespace

std::string FormatValue(std::string_view format, double value) {
  std::string text;
  for (size_t from = 0; from < format.size();) {
    const size_t open = format.find("{0", from);
    const size_t close = open == format.npos ? format.npos : format.find('}', open);
    // Without another closed placeholder the rest is copied as it stands.
    if (close == format.npos) return text.append(format.substr(from));
    text += format.substr(from, open - from);
    const std::string_view kind = format.substr(open + 2, close - open - 2);
    text += Written(kind.starts_with(':') ? kind.substr(1) : kind, value);
    from = close + 1;
  }
  return text;
}

}  // namespace brindlow
