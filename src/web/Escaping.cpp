/*
 * Percent-encodes text byte by byte through one helper, to which each public function gives its
 * own test of what passes unchanged. A UTF-8 character of two bytes that doesn't pass becomes two
 * escapes: Data turns "é" into "%C3%A9".
 */
#include "web/Escaping.h"

#include <fmt/format.h>

namespace brindlow::Escaping {

namespace {

constexpr std::string_view kUnreserved = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-._~";
constexpr std::string_view kReserved = ":/?#[]@!$&'()*+,;=";
constexpr std::string_view kEscapedInForms = "&;:<>=?'/\\!#%+$,{}|^[]@\"`";
constexpr std::string_view kEndsOrChangesAddress = "#?&%/\\";

enum class Digits { Upper, Lower };

template <class Keep>
std::string Escaped(std::string_view text, Keep&& keep, Digits digits) {
  std::string result;
  for (const char character : text) {
    if (keep(character))
      result += character;
    else
      result += fmt::format(fmt::runtime(digits == Digits::Upper ? "%{:02X}" : "%{:02x}"),
                            static_cast<unsigned char>(character));
  }
  return result;
}

bool Holds(std::string_view set, char character) {
  return set.find(character) != std::string_view::npos;
}

}  // namespace

std::string Data(std::string_view text) {
  return Escaped(
      text, [](char c) { return Holds(kUnreserved, c); }, Digits::Upper);
}

std::string Uri(std::string_view text) {
  return Escaped(
      text, [](char c) { return Holds(kUnreserved, c) || Holds(kReserved, c); }, Digits::Upper);
}

std::string FormValue(std::string_view text) {
  const auto keep = [](char c) { return c == ' ' || (c > 0x20 && c < 0x7F && !Holds(kEscapedInForms, c)); };
  std::string result = Escaped(text, keep, Digits::Lower);
  // A plus in the text is "%2b" by now, so the new ones stand only for blanks: "a+b c" gives
  // "a%2bb+c".
  for (char& character : result)
    if (character == ' ') character = '+';
  return result;
}

// The percent sign is escaped too, so "50%" becomes "50%25" and isn't read as the start of an
// escape.
std::string Name(std::string_view text) {
  return Escaped(
      text, [](char c) { return !Holds(kEndsOrChangesAddress, c); }, Digits::Upper);
}

std::string Address(std::string_view text) {
  // Escapes already present pass, so "a%20b c" becomes "a%20b%20c" and not "a%2520b%20c".
  const auto keep = [](char c) { return c == '%' || Holds(kUnreserved, c) || Holds(kReserved, c); };
  return Escaped(text, keep, Digits::Upper);
}

}  // namespace brindlow::Escaping
