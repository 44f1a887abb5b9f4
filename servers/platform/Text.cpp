/*
 * Converts and checks texts, ids and dates. ASCII work is done byte by byte, ICU handles letters
 * of any script, and OpenSSL supplies the digest, Base64 and random bytes. Ids and dates are
 * brought to one fixed form, so that other code can compare them as plain text. Apart from one
 * collator for each thread, nothing is kept between calls.
 */
#include "Text.h"

#include <openssl/evp.h>
#include <openssl/rand.h>
#include <unicode/coll.h>
#include <unicode/unistr.h>

namespace platform {
namespace {

// Changes ASCII letters only, whatever the locale, so the bytes of other UTF-8 characters stay
// whole.
char LowerLetter(char c) {
  return c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c;
}

int HexDigit(char c) {
  if (c >= '0' && c <= '9') return c - '0';
  c = LowerLetter(c);
  return c >= 'a' && c <= 'f' ? c - 'a' + 10 : -1;
}

// Folding goes further than lower case: "ß" and "SS" both become "ss".
icu::UnicodeString Folded(std::string_view text) {
  return icu::UnicodeString::fromUTF8({text.data(), static_cast<int32_t>(text.size())}).foldCase();
}

std::string Hex(std::span<const unsigned char> bytes) {
  std::string hex;
  for (const unsigned char byte : bytes) hex += fmt::format("{:02x}", byte);
  return hex;
}

std::unique_ptr<icu::Collator> MakeCollator() {
  UErrorCode status = U_ZERO_ERROR;
  std::unique_ptr<icu::Collator> collator(icu::Collator::createInstance(icu::Locale::getRoot(), status));
  if (U_FAILURE(status)) throw std::runtime_error("The rules for sorting names are not available.");
  // Compares runs of digits by their value, so "Room 2" comes before "Room 10".
  collator->setAttribute(UCOL_NUMERIC_COLLATION, UCOL_ON, status);
  return collator;
}

}  // namespace

std::string Lower(std::string_view ascii) {
  std::string lower(ascii);
  std::ranges::transform(lower, lower.begin(), LowerLetter);
  return lower;
}

bool EqualIgnoringCase(std::string_view a, std::string_view b) {
  return std::ranges::equal(a, b, {}, LowerLetter, LowerLetter);
}

std::string_view Trimmed(std::string_view text) {
  constexpr std::string_view kBlanks = " \t\r\n";
  const size_t first = text.find_first_not_of(kBlanks);
  // A text of blanks alone has no first character to count from and gives an empty view.
  return first == text.npos ? std::string_view() : text.substr(first, text.find_last_not_of(kBlanks) - first + 1);
}

std::string Unescaped(std::string_view text, bool plusIsBlank) {
  std::string plain;
  plain.reserve(text.size());
  for (size_t i = 0; i < text.size(); ++i) {
    // "%41" gives 4 * 16 + 1 = 65, the letter A, while "%4" at the end stays. The result is not
    // read again, so "%2541" becomes "%41" and no more.
    if (text[i] == '%' && i + 2 < text.size() && HexDigit(text[i + 1]) >= 0 && HexDigit(text[i + 2]) >= 0) {
      plain += static_cast<char>(HexDigit(text[i + 1]) * 16 + HexDigit(text[i + 2]));
      i += 2;
    } else {
      plain += plusIsBlank && text[i] == '+' ? ' ' : text[i];
    }
  }
  return plain;
}

std::string HtmlEncoded(std::string_view text) {
  std::string encoded;
  // Goes through the source once, so the ampersands it adds are not encoded in turn.
  for (const char c : text) {
    switch (c) {
      case '&':
        encoded += "&amp;";
        break;
      case '<':
        encoded += "&lt;";
        break;
      case '>':
        encoded += "&gt;";
        break;
      case '"':
        encoded += "&quot;";
        break;
      case '\'':
        encoded += "&#39;";
        break;
      default:
        encoded += c;
    }
  }
  return encoded;
}

std::string Base64(std::string_view bytes) {
  // Four characters for every three bytes begun, and one for the zero that OpenSSL adds: 4 bytes
  // need 2 * 4 + 1 = 9. The returned length, here 8, leaves the zero out.
  std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
  const int length =
      EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
                      reinterpret_cast<const unsigned char*>(bytes.data()), static_cast<int>(bytes.size()));
  text.resize(static_cast<size_t>(length));
  return text;
}

std::string Digest(std::string_view text) {
  std::array<unsigned char, EVP_MAX_MD_SIZE> digest{};
  if (EVP_Digest(text.data(), text.size(), digest.data(), nullptr, EVP_sha256(), nullptr) != 1) {
    throw std::runtime_error("The checksum can't be worked out.");
  }
  // The first 8 of the 32 bytes make 16 digits.
  return Hex(std::span(digest).first(8));
}

bool IsUtf8(std::string_view text) {
  int32_t i = 0;
  const auto length = static_cast<int32_t>(text.size());
  while (i < length) {
    UChar32 c;
    // Moves `i` past one character and makes `c` negative when the bytes are malformed or cut
    // short.
    U8_NEXT(text.data(), i, length, c);
    if (c < 0) return false;
  }
  return true;
}

bool ContainsIgnoringCase(std::string_view text, std::string_view part) {
  return Folded(text).indexOf(Folded(part)) >= 0;
}

std::string SortKey(std::string_view name) {
  // Built at a thread's first call and then reused, so threads share no collator and need no lock.
  thread_local const std::unique_ptr<icu::Collator> collator = MakeCollator();
  const auto text = icu::UnicodeString::fromUTF8({name.data(), static_cast<int32_t>(name.size())});
  // The first call, without a buffer, only tells the length of the key; the second one fills it.
  std::string key(static_cast<size_t>(collator->getSortKey(text, nullptr, 0)), '\0');
  collator->getSortKey(text, reinterpret_cast<uint8_t*>(key.data()), static_cast<int32_t>(key.size()));
  return key;
}

std::string Guid(std::string_view text) {
  text = Trimmed(text);
  if (text.size() != kNoId.size()) return {};
  for (size_t i = 0; i < text.size(); ++i) {
    // The constant serves as a pattern: where it has a hyphen the text needs one, and a
    // hexadecimal digit elsewhere. A GUID in braces already fails by its length.
    if (kNoId[i] == '-' ? text[i] != '-' : HexDigit(text[i]) < 0) return {};
  }
  return text == kNoId ? std::string() : Lower(text);
}

std::string NewGuid() {
  std::string hex = RandomHex(16);
  // Marks the id as a random GUID, version 4, whose digit at index 16 must be 8, 9, a or b: f is
  // 15, and 15 % 4 = 3 picks b.
  hex[12] = '4';
  hex[16] = "89ab"[HexDigit(hex[16]) % 4];
  // Each position counts the hyphens inserted before it, so the order must be ascending.
  for (const size_t hyphen : {8u, 13u, 18u, 23u}) hex.insert(hyphen, 1, '-');
  return hex;
}

std::string RandomHex(size_t bytes) {
  std::vector<unsigned char> random(bytes);
  if (RAND_bytes(random.data(), static_cast<int>(bytes)) != 1) throw std::runtime_error("No random numbers.");
  return Hex(random);
}

std::string DateText(long long secondsSince1970) {
  const std::time_t time = secondsSince1970;
  std::tm utc{};
  gmtime_r(&time, &utc);
  char text[32];
  // The date ends up as its text and the length that strftime returns: 86400 gives
  // 1970-01-02T00:00:00Z.
  return {text, std::strftime(text, sizeof text, "%Y-%m-%dT%H:%M:%SZ", &utc)};
}

std::string Now() {
  return DateText(std::time(nullptr));
}

std::string NowAfter(std::string_view date) {
  std::string now = Now();
  // Comparing as text needs a date in the form of DateText. An empty one is always earlier.
  if (now > date) return now;
  std::tm utc{};
  strptime(std::string(date).c_str(), "%Y-%m-%dT%H:%M:%S", &utc);
  // Reads the fields as UTC whatever the local time zone. A date of 10:00:05 in that same second
  // gives 10:00:06.
  return DateText(timegm(&utc) + 1);
}

}  // namespace platform
