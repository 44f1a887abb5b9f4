/*
 * Serves small reads from a reused window and large ones straight from the source, and decodes the
 * file's texts.
 */
#include "model/file/ByteReader.h"

#include <unicode/unistr.h>

#include "model/file/ModelFormat.h"

namespace brindlow {

void ByteReader::Read(std::span<std::byte> target) {
  uint64_t start = Skip(target.size());
  if (target.size() > kWindow) return source_.Read(start, target);
  // A read not wholly inside the window refills it from start: with bytes 0 to 4095 held, 8 bytes
  // at 4090 would end at 4098. Skip has checked the file's end, so the new window covers the
  // target.
  if (start < windowStart_ || start + target.size() > windowStart_ + window_.size()) {
    window_.resize(std::min<uint64_t>(kWindow, source_.Size() - start));
    windowStart_ = start;
    source_.Read(start, window_);
  }
  std::copy_n(window_.data() + (start - windowStart_), target.size(), target.data());
}

std::string ByteReader::ReadText() {
  std::string text(ReadCount(1), '\0');
  Read(std::as_writable_bytes(std::span(text)));
  bool isAscii = true;
  for (char& letter : text) {
    // The key has to come off first, since the ASCII test and the UTF-8 repair need the plain
    // bytes.
    letter = static_cast<char>(static_cast<uint8_t>(letter) ^ format::kTextKey);
    isAscii &= static_cast<uint8_t>(letter) < 0x80;
  }
  if (isAscii) return text;
  std::string repaired;  // malformed sequences become replacement characters
  icu::UnicodeString::fromUTF8(text).toUTF8String(repaired);
  return repaired;
}

}  // namespace brindlow
