/*
 * Takes packed integers and text off the front of the unread bytes. Signed numbers are read as
 * unsigned ones of the same size and then unfolded. ReadBytes checks the length before anything is
 * consumed.
 */
#include "engine/net/NetworkReader.h"

#include <unicode/unistr.h>

#include "engine/data/DataError.h"

namespace engine {
namespace {

// With 3 length bits, 0x62 0x09 reads so: 0x62 & 7 gives 2 bytes in all, together 0x0962, and
// shifting the length out leaves 300.
template <int kLengthBits, class Unsigned>
Unsigned ReadPacked(NetworkReader& reader) {
  const auto first = reader.ReadFixed<uint8_t>();
  // 5 for 32 bits, 9 for 64: one more than the longest packed form, so the full number follows
  // this byte.
  if (first == sizeof(Unsigned) + 1) return reader.ReadFixed<Unsigned>();
  const size_t length = first & ((1 << kLengthBits) - 1);
  if (length == 0 || length > sizeof(Unsigned)) throw DataError(fmt::format("No packed number starts with {}.", first));
  Unsigned value = first;
  int shift = 0;
  for (const Unsigned byte : reader.ReadBytes(length - 1)) value |= byte << (shift += 8);
  return value >> kLengthBits;
}

// Even numbers stand for zero and up, odd ones for negatives: 4 becomes 2, 3 becomes ~1, which is
// -2.
template <class Unsigned>
std::make_signed_t<Unsigned> FromZigZag(Unsigned value) {
  return static_cast<std::make_signed_t<Unsigned>>(value & 1 ? ~(value >> 1) : value >> 1);
}

}  // namespace

void NetworkReader::Read(int32_t& value) {
  value = FromZigZag(Read<uint32_t>());
}

void NetworkReader::Read(uint32_t& value) {
  value = ReadPacked<3, uint32_t>(*this);
}

void NetworkReader::Read(int64_t& value) {
  value = FromZigZag(Read<uint64_t>());
}

void NetworkReader::Read(uint64_t& value) {
  value = ReadPacked<4, uint64_t>(*this);
}

void NetworkReader::Read(std::string& text) {
  const uint32_t count = ReadFixed<uint32_t>();
  // Taken before units is allocated, so a count that is too high throws here and reserves no
  // memory.
  const auto bytes = ReadBytes(count * sizeof(char16_t));
  std::u16string units(count, u'\0');  // copied, as the bytes need not be aligned
  std::memcpy(units.data(), bytes.data(), bytes.size());
  text.clear();
  icu::UnicodeString(false, units.data(), static_cast<int32_t>(count)).toUTF8String(text);
}

std::span<const uint8_t> NetworkReader::ReadBytes(size_t count) {
  if (count > rest_.size()) throw DataError(fmt::format("{} bytes are needed, {} are left.", count, rest_.size()));
  const auto bytes = rest_.first(count);
  rest_ = rest_.subspan(count);
  return bytes;
}

void NetworkReader::ExpectEnd() const {
  if (!IsAtEnd()) throw DataError(fmt::format("{} bytes are left over.", rest_.size()));
}

}  // namespace engine
