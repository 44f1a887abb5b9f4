/*
 * Encodes texts and GUIDs in the form that StateReader expects.
 */
#include "protocol/StateWriter.h"

namespace brindlow {

void StateWriter::WriteText(std::string_view text) {
  size_t length = text.size();
  // The high bit marks that more bytes follow: 300 is written as 0xAC, 0x02.
  for (; length >= 0x80; length >>= 7) WriteByte(static_cast<uint8_t>(length | 0x80));
  WriteByte(static_cast<uint8_t>(length));
  WriteBytes(engine::AsBytes(text));
}

void StateWriter::WriteGuid(const engine::Guid& guid) {
  WriteBytes(SwapGuidGroups(guid).bytes);
}

// Reversing twice restores the order, so one function serves both directions. The last eight bytes
// stay.
engine::Guid SwapGuidGroups(engine::Guid guid) {
  const auto bytes = guid.bytes.begin();
  std::reverse(bytes, bytes + 4);
  std::reverse(bytes + 4, bytes + 6);
  std::reverse(bytes + 6, bytes + 8);
  return guid;
}

}  // namespace brindlow
