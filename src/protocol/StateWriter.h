#pragma once

#include <string_view>

#include "engine/data/Guid.h"
#include "engine/net/NetworkWriter.h"

namespace brindlow {

// Writes the records of a channel's state, and the payloads of the undo channel. StateReader reads them.
class StateWriter {
 public:
  void WriteByte(uint8_t value) { writer_.Write(value); }
  void WriteBool(bool value) { writer_.Write(value); }
  void WriteInt16(int value) { writer_.WriteFixed(static_cast<int16_t>(value)); }  // cut to 16 bits
  void WriteFloat(float value) { writer_.Write(value); }
  void WriteVector(engine::Vec3 value) { writer_.Write(value); }
  void WriteRotation(engine::Quat value) { writer_.WriteAll(value.x, value.y, value.z, value.w); }
  void WriteText(std::string_view text);
  void WriteGuid(const engine::Guid& guid);
  void WriteBytes(std::span<const uint8_t> bytes) { writer_.WriteBytes(bytes); }  // as they are, without a count

  engine::Bytes Take() { return writer_.Take(); }

 private:
  engine::NetworkWriter writer_;
};

// Turns the bytes of a GUID from the order of its text to that of the wire, or back: there the first three groups are
// little-endian.
engine::Guid SwapGuidGroups(engine::Guid guid);

}  // namespace brindlow
