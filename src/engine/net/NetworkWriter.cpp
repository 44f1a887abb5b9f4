#include "engine/net/NetworkWriter.h"

#include <unicode/unistr.h>

namespace engine {
namespace {

// The low `kLengthBits` bits of the first byte hold the number of bytes. A value that leaves no room for them follows
// a byte of its own.
template <int kLengthBits, class Unsigned>
void WritePacked(NetworkWriter& writer, Unsigned value) {
  if (value >> (sizeof value * 8 - kLengthBits)) {
    writer.WriteFixed<uint8_t>(sizeof value + 1);
    return writer.WriteFixed(value);
  }
  value <<= kLengthBits;
  const size_t length = std::max<size_t>(1, (std::bit_width(value) + 7) / 8);
  value |= static_cast<Unsigned>(length);
  writer.WriteBytes({reinterpret_cast<const uint8_t*>(&value), length});
}

template <class Signed>
std::make_unsigned_t<Signed> ZigZag(Signed value) {
  const auto doubled = static_cast<std::make_unsigned_t<Signed>>(value) << 1;
  return value < 0 ? ~doubled : doubled;
}

}  // namespace

void NetworkWriter::Write(int32_t value) {
  Write(ZigZag(value));
}

void NetworkWriter::Write(uint32_t value) {
  WritePacked<3>(*this, value);
}

void NetworkWriter::Write(int64_t value) {
  Write(ZigZag(value));
}

void NetworkWriter::Write(uint64_t value) {
  WritePacked<4>(*this, value);
}

void NetworkWriter::Write(const std::string& text) {
  const icu::UnicodeString units = icu::UnicodeString::fromUTF8(text);
  const auto count = static_cast<uint32_t>(units.length());
  WriteFixed(count);
  WriteBytes({reinterpret_cast<const uint8_t*>(units.getBuffer()), count * sizeof(char16_t)});
}

}  // namespace engine
