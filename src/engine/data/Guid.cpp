/*
 * Makes random 128-bit ids and turns them into text and back. Parse and AppendText both go byte by
 * byte and share HasHyphenBefore, so the hyphenated layout that is written can be read again.
 * FromText and ToText wrap these two, and the hash lets ids be keys of unordered containers.
 */
#include "engine/data/Guid.h"

#include <random>

namespace engine {
namespace {

int HexDigit(char c) {
  if (c >= '0' && c <= '9') return c - '0';
  if (c >= 'a' && c <= 'f') return c - 'a' + 10;
  if (c >= 'A' && c <= 'F') return c - 'A' + 10;
  return -1;
}

// Groups of 8, 4, 4, 4 and 12 digits are 4, 2, 2, 2 and 6 bytes, so the cuts come before bytes 4,
// 6, 8 and 10.
constexpr bool HasHyphenBefore(int byte) {
  return byte == 4 || byte == 6 || byte == 8 || byte == 10;
}

}  // namespace

Guid Guid::New() {
  static thread_local std::random_device random;
  Guid guid;
  for (size_t i = 0; i < guid.bytes.size(); i += 4) {
    const uint32_t word = random();
    std::memcpy(&guid.bytes[i], &word, 4);
  }
  guid.bytes[6] = static_cast<uint8_t>((guid.bytes[6] & 0x0f) | 0x40);  // marked as random
  // The top two bits become 10, so the text's 17th digit is 8, 9, a or b.
  guid.bytes[8] = static_cast<uint8_t>((guid.bytes[8] & 0x3f) | 0x80);
  return guid;
}

std::optional<Guid> Guid::Parse(std::string_view text) {
  // Brackets are taken off only around the hyphenated form: 32 bare digits in braces are refused.
  if (text.size() == 38 && ((text.front() == '{' && text.back() == '}') || (text.front() == '(' && text.back() == ')')))
    text = text.substr(1, 36);
  const bool hyphens = text.size() == 36;
  if (!hyphens && text.size() != 32) return std::nullopt;
  Guid guid;
  const char* at = text.data();
  for (int i = 0; i < 16; ++i) {
    // The length check above makes the reads fit exactly: 32 digits, and 4 hyphens if there are
    // any.
    if (hyphens && HasHyphenBefore(i) && *at++ != '-') return std::nullopt;
    const int high = HexDigit(*at++);
    const int low = HexDigit(*at++);
    if (high < 0 || low < 0) return std::nullopt;
    guid.bytes[i] = static_cast<uint8_t>(high << 4 | low);
  }
  return guid;
}

std::string Guid::ToText() const {
  std::string text;
  AppendText(text, *this);
  return text;
}

bool FromText(std::string_view text, Guid& guid) {
  const auto parsed = Guid::Parse(text);
  if (parsed) guid = *parsed;
  return parsed.has_value();
}

void AppendText(std::string& text, const Guid& guid) {
  constexpr char kDigits[] = "0123456789abcdef";
  char buffer[36];
  char* at = buffer;
  for (int i = 0; i < 16; ++i) {
    if (HasHyphenBefore(i)) *at++ = '-';
    *at++ = kDigits[guid.bytes[i] >> 4];
    *at++ = kDigits[guid.bytes[i] & 15];
  }
  text.append(buffer, sizeof buffer);
}

}  // namespace engine

size_t std::hash<engine::Guid>::operator()(const engine::Guid& guid) const noexcept {
  uint64_t halves[2];
  std::memcpy(halves, guid.bytes.data(), sizeof halves);
  // Without the multiplication, every id with two equal halves would hash to 0.
  return halves[0] ^ (halves[1] * 0x9e3779b97f4a7c15);
}
