#include "web/Escaping.h"

#include <fmt/format.h>

namespace brindlow::Escaping {

namespace {

constexpr std::string_view kUnreserved = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-._~";
constexpr std::string_view kReserved = ":/?#[]@!$&'()*+,;=";
constexpr std::string_view kEscapedInForms = "&;:<>=?'/\\!#%+$,{}|^[]@\"`";
constexpr std::string_view kEndsOrChangesAddress = "#?&%/\\";

template <class Keep>
std::string Escaped(std::string_view text, Keep&& keep, fmt::format_string<int> form) {
  std::string result;
  for (const char character : text) {
    if (keep(character))
      result += character;
    else
      result += fmt::format(form, static_cast<unsigned char>(character));
  }
  return result;
}

bool Holds(std::string_view set, char character) { return set.find(character) != std::string_view::npos; }

}  // namespace

std::string Data(std::string_view text) {
  return Escaped(text, [](char c) { return Holds(kUnreserved, c); }, "%{:02X}");
}

std::string Uri(std::string_view text) {
  return Escaped(text, [](char c) { return Holds(kUnreserved, c) || Holds(kReserved, c); }, "%{:02X}");
}

std::string FormValue(std::string_view text) {
  const auto keep = [](char c) { return c == ' ' || (c > 0x20 && c < 0x7F && !Holds(kEscapedInForms, c)); };
  std::string result = Escaped(text, keep, "%{:02x}");
  for (char& character : result)
    if (character == ' ') character = '+';
  return result;
}

std::string Name(std::string_view text) {
  return Escaped(text, [](char c) { return !Holds(kEndsOrChangesAddress, c); }, "%{:02X}");
}

}  // namespace brindlow::Escaping
