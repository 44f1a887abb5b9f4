#pragma once

#include <string>

#include "engine/data/Guid.h"
#include "engine/net/NetworkReader.h"

namespace brindlow {

// Reads what StateWriter wrote, from bytes that must outlive it. Throws a DataError when they end early.
class StateReader {
 public:
  explicit StateReader(std::span<const uint8_t> bytes) : reader_(bytes) {}

  bool IsAtEnd() const { return reader_.IsAtEnd(); }
  size_t Remaining() const { return reader_.Rest().size(); }

  uint8_t ReadByte() { return reader_.Read<uint8_t>(); }
  bool ReadBool() { return reader_.Read<bool>(); }
  int ReadInt16() { return reader_.ReadFixed<int16_t>(); }
  float ReadFloat() { return reader_.Read<float>(); }
  engine::Vec3 ReadVector() { return reader_.Read<engine::Vec3>(); }
  engine::Quat ReadRotation();
  std::string ReadText();
  engine::Guid ReadGuid();

 private:
  engine::NetworkReader reader_;
};

}  // namespace brindlow
