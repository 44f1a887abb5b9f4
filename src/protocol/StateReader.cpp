/*
 * Decodes rotations, texts and GUIDs, and rejects lengths and list counts that the bytes can't
 * bear out.
 */
#include "protocol/StateReader.h"

#include <fmt/format.h>

#include "engine/data/DataError.h"
#include "protocol/StateWriter.h"

namespace brindlow {

engine::Quat StateReader::ReadRotation() {
  engine::Quat rotation;
  reader_.ReadAll(rotation.x, rotation.y, rotation.z, rotation.w);
  return rotation;
}

std::string StateReader::ReadText() {
  size_t length = 0;
  // Seven bits per byte, lowest first, in at most five bytes: 0xAC 0x02 gives 0x2C + (2 << 7) =
  // 300.
  for (int shift = 0; shift < 35; shift += 7) {
    const size_t group = ReadByte();
    length |= (group & 0x7F) << shift;
    if (group < 0x80) return std::string(engine::AsText(reader_.ReadBytes(length)));
  }
  throw engine::DataError("The length of a text does not end.");
}

engine::Guid StateReader::ReadGuid() {
  engine::Guid guid;
  std::ranges::copy(reader_.ReadBytes(guid.bytes.size()), guid.bytes.begin());
  return SwapGuidGroups(guid);
}

void StateReader::CheckCount(double count) const {
  // Counts on at least one byte per element. Written as a negation so that NaN fails too.
  if (!(count >= 0 && count <= static_cast<double>(Remaining())))
    throw engine::DataError(fmt::format("A list of {} elements can't be in {} bytes.", count, Remaining()));
}

}  // namespace brindlow
