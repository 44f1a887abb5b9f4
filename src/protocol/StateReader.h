#pragma once

#include <optional>
#include <string>
#include <tuple>
#include <variant>

#include "engine/data/Guid.h"
#include "engine/net/NetworkReader.h"
#include "protocol/StringVector3Struct.h"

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
  engine::Vec3 ReadVector() { return reader_.Read<engine::Vec3>(); }
  engine::Quat ReadRotation();
  std::string ReadText();
  engine::Guid ReadGuid();

  // Records and their fields, as StateWriter::Write has them.
  void Read(bool& value) { value = ReadBool(); }
  void Read(int& value) { value = ReadInt16(); }
  void Read(engine::Vec3& value) { value = ReadVector(); }
  void Read(engine::Quat& value) { value = ReadRotation(); }
  void Read(std::string& text) { text = ReadText(); }
  void Read(engine::Guid& guid) { guid = ReadGuid(); }
  void Read(StringVector3Struct& point) { ReadAll(point.StringValue, point.VectorValue); }
  template <class T>
  void Read(std::vector<T>& list) {
    int count = ReadInt16();
    // Lists of ids and names may be absent, which some peers write as -1.
    if (std::is_same_v<T, engine::Guid> || std::is_same_v<T, std::string>) count = std::max(count, 0);
    CheckCount(count);
    list.clear();
    for (int i = 0; i < count; ++i) list.push_back(Read<T>());
  }
  template <class Record>
  void Read(Record& record) {
    if constexpr (requires { record.Fields(); })
      std::apply([&](auto&... fields) { ReadAll(fields...); }, record.Fields());
    else
      record.Read(*this);
  }
  template <class T>
  T Read() {
    T value{};
    Read(value);
    return value;
  }
  template <class... Values>
  void ReadAll(Values&... values) {
    (Read(values), ...);
  }
  // The alternative of `Variant` that has this type number. None, and nothing is read, for an unknown one.
  template <class Variant, size_t kIndex = 0>
  std::optional<Variant> ReadOfType(int type) {
    if constexpr (kIndex < std::variant_size_v<Variant>) {
      using Record = std::variant_alternative_t<kIndex, Variant>;
      if (static_cast<int>(Record::kType) == type) return Variant(Read<Record>());
      return ReadOfType<Variant, kIndex + 1>(type);
    }
    return std::nullopt;
  }
  template <class Variant>
  std::optional<Variant> ReadTyped() {
    return ReadOfType<Variant>(ReadByte());
  }
  void CheckCount(double count) const;  // throws unless so many elements could follow

 private:
  engine::NetworkReader reader_;
};

}  // namespace brindlow
