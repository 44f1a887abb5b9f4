/*
 * Turns numbers, flags and bytes into text and back, and compares, trims, splits and recases UTF-8
 * text, without asking for the user's culture. The public number functions are thin covers:
 * AppendReal and AppendWhole write through to_chars, ParseReal and ParseWhole trim and read
 * through from_chars, giving none unless the text is used up to its end. Comparison and recasing
 * take a quick path for ASCII and leave other text to ICU. Trim and Split return views, so the
 * text given to them must outlive the results.
 */
#include "engine/data/Text.h"

#include <charconv>

#include <unicode/locid.h>
#include <unicode/uchar.h>
#include <unicode/unistr.h>
#include <unicode/utf8.h>

namespace engine {
namespace {

constexpr std::string_view kWhite = " \t\r\n";
constexpr std::string_view kBase64Digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

template <class T>
void AppendReal(std::string& text, T value) {
  if (std::isnan(value)) {
    text += "NaN";
  } else if (std::isinf(value)) {
    text += value < 0 ? "-INF" : "INF";
  } else {
    // Plain digits where people expect them, an exponent beyond.
    const T size = std::abs(value);
    // A float of 1e9 is written "1e+09", one of 0.5 as "0.5". The limits also keep the digits
    // within the buffer: 1e300 in plain digits would take 301 characters.
    const bool plain = size == 0 || (size >= T(1e-5) && size < (std::is_same_v<T, float> ? T(1e9) : T(1e15)));
    char buffer[64];
    const auto end = std::to_chars(buffer, std::end(buffer), value,
                                   plain ? std::chars_format::fixed : std::chars_format::scientific);
    text.append(buffer, end.ptr);
  }
}

template <class T>
void AppendWhole(std::string& text, T value) {
  // The longest whole numbers of 64 bits take 20 characters, sign included.
  char buffer[24];
  text.append(buffer, std::to_chars(buffer, std::end(buffer), value).ptr);
}

// A leading "+", which from_chars refuses, is fine; "+-1" is not.
bool SkipPlus(std::string_view& text) {
  if (!text.starts_with('+')) return true;
  text.remove_prefix(1);
  return !text.starts_with('-');
}

template <class T>
std::optional<T> ParseReal(std::string_view text) {
  text = Trim(text);
  if (text == "INF") return std::numeric_limits<T>::infinity();
  if (text == "-INF") return -std::numeric_limits<T>::infinity();
  if (text == "NaN") return std::numeric_limits<T>::quiet_NaN();
  if (!SkipPlus(text) || text.empty()) return std::nullopt;
  // The index of the first character after the sign: 1 with a minus, otherwise 0.
  const size_t digit = text.starts_with('-');  // from_chars would also take "inf" and "nan"
  if (digit == text.size() || (text[digit] != '.' && (text[digit] < '0' || text[digit] > '9'))) return std::nullopt;
  T value{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  // Checked before the error, because from_chars moves past the whole number even when it is out
  // of range: "1e999x" is refused for its "x", not judged by its size.
  if (end != text.data() + text.size()) return std::nullopt;
  if (error == std::errc()) return value;
  // Out of range: too small counts as zero, too large as no number.
  if constexpr (std::is_same_v<T, float>) {
    // Read again as a double, "1e-50" is below 1 and gives zero, while "1e50" gives none. A double
    // has no wider type to try, so there a negative exponent decides.
    const auto wide = ParseReal<double>(text);
    if (wide && std::abs(*wide) < 1) return 0.0f;
  } else if (text.find("e-") != text.npos || text.find("E-") != text.npos) {
    return T(0);
  }
  return std::nullopt;
}

// A number too large for T gives none rather than the nearest value, and an unsigned T refuses a
// minus.
template <class T>
std::optional<T> ParseWhole(std::string_view text) {
  text = Trim(text);
  T value{};
  if (!SkipPlus(text) || text.empty()) return std::nullopt;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return value;
}

bool IsAscii(std::string_view text) {
  return std::ranges::none_of(text, [](char c) { return c & 0x80; });
}

char LowerAscii(char c) {
  return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c;
}
char UpperAscii(char c) {
  return c >= 'a' && c <= 'z' ? static_cast<char>(c - 32) : c;
}

icu::UnicodeString Wide(std::string_view text) {
  return icu::UnicodeString::fromUTF8(icu::StringPiece(text.data(), static_cast<int32_t>(text.size())));
}

std::string Narrow(const icu::UnicodeString& text) {
  std::string narrow;
  text.toUTF8String(narrow);
  return narrow;
}

// Reads one code point and moves the index past it. Malformed bytes read as U+FFFD, so they
// compare equal to each other. Folding maps one code point to one: "ß" doesn't match "ss".
UChar32 NextFolded(std::string_view text, int32_t& at) {
  UChar32 letter;
  U8_NEXT_OR_FFFD(text.data(), at, static_cast<int32_t>(text.size()), letter);
  return u_foldCase(letter, U_FOLD_CASE_DEFAULT);
}

}  // namespace

void AppendNumber(std::string& text, float value) {
  AppendReal(text, value);
}
void AppendNumber(std::string& text, double value) {
  AppendReal(text, value);
}
void AppendNumber(std::string& text, int64_t value) {
  AppendWhole(text, value);
}
void AppendNumber(std::string& text, uint64_t value) {
  AppendWhole(text, value);
}

std::string NumberText(float value) {
  std::string text;
  AppendReal(text, value);
  return text;
}
std::string NumberText(double value) {
  std::string text;
  AppendReal(text, value);
  return text;
}
std::string NumberText(int64_t value) {
  return std::to_string(value);
}

std::optional<float> ParseFloat(std::string_view text) {
  return ParseReal<float>(text);
}
std::optional<double> ParseDouble(std::string_view text) {
  return ParseReal<double>(text);
}
std::optional<int32_t> ParseInt(std::string_view text) {
  return ParseWhole<int32_t>(text);
}
std::optional<int64_t> ParseInt64(std::string_view text) {
  return ParseWhole<int64_t>(text);
}
std::optional<uint64_t> ParseUInt64(std::string_view text) {
  return ParseWhole<uint64_t>(text);
}

std::optional<bool> ParseBool(std::string_view text) {
  text = Trim(text);
  if (EqualIgnoringCase(text, "true")) return true;
  if (EqualIgnoringCase(text, "false")) return false;
  return std::nullopt;
}

std::string_view Trim(std::string_view text) {
  const size_t first = text.find_first_not_of(kWhite);
  // Nothing but white space; past this line the search from the end is sure to find something.
  if (first == text.npos) return {};
  return text.substr(first, text.find_last_not_of(kWhite) - first + 1);
}

std::vector<std::string_view> Split(std::string_view text, char separator) {
  std::vector<std::string_view> pieces;
  // "a,,b" gives "a", an empty piece and "b"; an empty text gives one empty piece.
  for (size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + 1))
    pieces.push_back(text.substr(0, end));
  pieces.push_back(text);
  return pieces;
}

bool EqualIgnoringCase(std::string_view a, std::string_view b) {
  if (IsAscii(a) && IsAscii(b)) return std::ranges::equal(a, b, {}, LowerAscii, LowerAscii);
  int32_t atA = 0, atB = 0;
  while (atA < static_cast<int32_t>(a.size()) && atB < static_cast<int32_t>(b.size()))
    if (NextFolded(a, atA) != NextFolded(b, atB)) return false;
  // Both must be used up, and their sizes in bytes can't tell that beforehand: the Kelvin sign
  // takes three bytes and still equals "k".
  return atA == static_cast<int32_t>(a.size()) && atB == static_cast<int32_t>(b.size());
}

std::string ToLower(std::string_view text) {
  // The root locale keeps the result the same on every machine; with Turkish rules "I" would not
  // become "i".
  if (!IsAscii(text)) return Narrow(Wide(text).toLower(icu::Locale::getRoot()));
  std::string lower(text);
  std::ranges::transform(lower, lower.begin(), LowerAscii);
  return lower;
}

std::string ToUpper(std::string_view text) {
  if (!IsAscii(text)) return Narrow(Wide(text).toUpper(icu::Locale::getRoot()));
  std::string upper(text);
  std::ranges::transform(upper, upper.begin(), UpperAscii);
  return upper;
}

int CharacterCount(std::string_view text) {
  // Counts the bytes that begin a code point by passing over those of the form 10xxxxxx, so "é"
  // with its two bytes counts once.
  return static_cast<int>(std::ranges::count_if(text, [](char c) { return (c & 0xc0) != 0x80; }));
}

std::string Base64(std::string_view bytes) {
  std::string text;
  text.reserve((bytes.size() + 2) / 3 * 4);
  for (size_t i = 0; i < bytes.size(); i += 3) {
    const size_t count = std::min<size_t>(3, bytes.size() - i);
    uint32_t group = 0;
    for (size_t k = 0; k < 3; ++k) group = group << 8 | (k < count ? static_cast<uint8_t>(bytes[i + k]) : 0);
    // A group of count bytes fills count + 1 digits and "=" takes the other places. "A" is 0x41,
    // the group 0x410000, its first two digits are both 16, and the text is "QQ==".
    for (size_t k = 0; k < 4; ++k) text += k <= count ? kBase64Digits[group >> (18 - 6 * k) & 63] : '=';
  }
  return text;
}

std::optional<std::string> ParseBase64(std::string_view text) {
  static constexpr int8_t kNoDigit = -1, kBlank = -2;
  static constexpr auto kValues = [] {
    std::array<int8_t, 256> values{};
    values.fill(kNoDigit);
    for (size_t i = 0; i < kBase64Digits.size(); ++i)
      values[static_cast<uint8_t>(kBase64Digits[i])] = static_cast<int8_t>(i);
    for (const char blank : kWhite) values[static_cast<uint8_t>(blank)] = kBlank;
    return values;
  }();
  // Room for the most the text can hold, as four digits give three bytes at most; white space and
  // padding leave some over, cut off at the end.
  std::string bytes(text.size() / 4 * 3, '\0');
  size_t length = 0;
  uint32_t group = 0;
  int digits = 0, padding = 0;
  const auto valueAt = [&](size_t i) -> int { return kValues[static_cast<uint8_t>(text[i])]; };
  for (size_t i = 0; i < text.size(); ++i) {
    // Nearly all are whole groups.
    for (; !digits && !padding && i + 4 <= text.size(); i += 4) {
      // The marks for blanks and other non-digits are negative, and a negative part makes the
      // whole negative, so one test covers the four characters. The loop below then takes them
      // singly, from the same place.
      const int whole = valueAt(i) << 18 | valueAt(i + 1) << 12 | valueAt(i + 2) << 6 | valueAt(i + 3);
      if (whole < 0) break;
      for (const int shift : {16, 8, 0}) bytes[length++] = static_cast<char>(whole >> shift);
    }
    if (i == text.size()) break;
    const char c = text[i];
    const int value = valueAt(i);
    if (value == kBlank) continue;
    // "=" may stand in the third or fourth place of a group, and after it no digit is accepted. As
    // padding isn't reset, that also holds for what follows the group.
    if (c == '=' ? digits < 2 : value < 0 || padding) return std::nullopt;
    padding += c == '=';
    // "=" adds six zero bits to keep the group aligned. For "QQ==" padding ends at 2, and one byte
    // is stored.
    group = group << 6 | static_cast<uint32_t>(std::max(value, 0));
    if (++digits < 4) continue;
    for (int k = 0; k < 3 - padding; ++k) bytes[length++] = static_cast<char>(group >> (16 - 8 * k));
    group = 0;
    digits = 0;
  }
  // A group left incomplete is refused, so the padding can't be omitted: "QQ" gives none.
  if (digits) return std::nullopt;
  bytes.resize(length);
  return bytes;
}

}  // namespace engine
