#include "model/file/ByteReader.h"

#include <unicode/unistr.h>

#include "model/file/ModelFormat.h"

namespace brindlow {

std::string ByteReader::ReadText() {
  uint32_t size = ReadCount(1);
  const std::byte* bytes = Skip(size);
  std::string text(size, '\0');
  bool isAscii = true;
  for (uint32_t i = 0; i < size; i++) {
    text[i] = static_cast<char>(static_cast<uint8_t>(bytes[i]) ^ format::kTextKey);
    isAscii &= static_cast<uint8_t>(text[i]) < 0x80;
  }
  if (isAscii) return text;
  std::string repaired;  // malformed sequences become replacement characters
  icu::UnicodeString::fromUTF8(text).toUTF8String(repaired);
  return repaired;
}

}  // namespace brindlow
