#pragma once

#include <string_view>
#include <tuple>
#include <variant>

#include "engine/data/Guid.h"
#include "engine/net/NetworkWriter.h"
#include "protocol/StringVector3Struct.h"

// Lists the fields of a record in their order on the wire, for StateWriter::Write and StateReader::Read.
#define STATE_FIELDS(...)         \
  auto Fields() {                 \
    return std::tie(__VA_ARGS__); \
  }                               \
  auto Fields() const {           \
    return std::tie(__VA_ARGS__); \
  }

namespace brindlow {

// Writes the records of a channel's state, and the payloads of the undo channel. StateReader reads them.
class StateWriter {
 public:
  static constexpr size_t kLongestList = INT16_MAX;

  void WriteByte(uint8_t value) { writer_.Write(value); }
  void WriteBool(bool value) { writer_.Write(value); }
  void WriteInt16(int value) { writer_.WriteFixed(static_cast<int16_t>(value)); }  // cut to 16 bits
  void WriteVector(engine::Vec3 value) { writer_.Write(value); }
  void WriteRotation(engine::Quat value) { writer_.WriteAll(value.x, value.y, value.z, value.w); }
  void WriteText(std::string_view text);
  void WriteGuid(const engine::Guid& guid);
  void WriteBytes(std::span<const uint8_t> bytes) { writer_.WriteBytes(bytes); }  // as they are, without a count

  // Records and their fields. An int takes 16 bits, a list has its count in front, and a variant the type byte
  // (`kType`) of the record that it holds. A record without STATE_FIELDS has its own Write.
  void Write(bool value) { WriteBool(value); }
  void Write(int value) { WriteInt16(value); }
  void Write(engine::Vec3 value) { WriteVector(value); }
  void Write(engine::Quat value) { WriteRotation(value); }
  void Write(const std::string& text) { WriteText(text); }
  void Write(const engine::Guid& guid) { WriteGuid(guid); }
  void Write(const StringVector3Struct& point) { WriteAll(point.StringValue, point.VectorValue); }
  template <class T>
  void Write(const std::vector<T>& list) {
    const size_t count = std::min(list.size(), kLongestList);
    WriteInt16(static_cast<int>(count));
    for (size_t i = 0; i < count; ++i) Write(list[i]);
  }
  template <class... Records>
  void Write(const std::variant<Records...>& record) {
    std::visit([&](const auto& held) { WriteTyped(held); }, record);
  }
  template <class Record>
  void Write(const Record& record) {
    if constexpr (requires { record.Fields(); })
      std::apply([&](const auto&... fields) { WriteAll(fields...); }, record.Fields());
    else
      record.Write(*this);
  }
  template <class Record>
  void WriteTyped(const Record& record) {
    WriteByte(static_cast<uint8_t>(Record::kType));
    Write(record);
  }
  template <class... Values>
  void WriteAll(const Values&... values) {
    (Write(values), ...);
  }

  engine::Bytes Take() { return writer_.Take(); }

 private:
  engine::NetworkWriter writer_;
};

// Turns the bytes of a GUID from the order of its text to that of the wire, or back: there the first three groups are
// little-endian.
engine::Guid SwapGuidGroups(engine::Guid guid);

}  // namespace brindlow
