/*
 * Turns received bytes back into values through overloads of Read that build on one another and
 * take their bytes with ReadBytes. That call shortens one shared view from the front, so values
 * have to be read in the order and with the types they were written in: the bytes carry no type
 * marks. After the last value, ExpectEnd tells whether both sides agreed on the length.
 */
#pragma once

#include <cstdint>
#include <cstring>
#include <span>
#include <string>
#include <type_traits>
#include <vector>

#include "engine/math/Types.h"
#include "engine/net/Nullable.h"

namespace engine {

// Decodes what NetworkWriter wrote. Throws a DataError for bytes that end early or make no sense, and allocates only
// for what has really arrived. An enumeration may come with any number: don't index by it unchecked.
class NetworkReader {
 public:
  explicit NetworkReader(std::span<const uint8_t> bytes) : rest_(bytes) {}

  void Read(bool& value) { value = ReadFixed<uint8_t>() != 0; }
  void Read(uint8_t& value) { value = ReadFixed<uint8_t>(); }
  void Read(float& value) { value = ReadFixed<float>(); }
  void Read(Vec3& value) { ReadAll(value.x, value.y, value.z); }
  void Read(Color& value) { ReadAll(value.r, value.g, value.b, value.a); }
  void Read(int32_t& value);
  void Read(uint32_t& value);
  void Read(int64_t& value);
  void Read(uint64_t& value);
  void Read(std::string& text);

  template <class Enum>
    requires std::is_enum_v<Enum>
  void Read(Enum& value) {
    value = static_cast<Enum>(ReadFixed<std::underlying_type_t<Enum>>());
  }
  template <class T>
  void Read(std::vector<T>& array) {
    const uint32_t count = ReadFixed<uint32_t>();
    array.clear();
    // These elements are copied as a block, so an int32_t is not packed here as a single one is.
    if constexpr (std::is_same_v<T, uint8_t> || std::is_same_v<T, int32_t>) {
      const auto bytes = ReadBytes(count * sizeof(T));
      array.resize(count);
      // An empty vector may have a null data(), which memcpy must not get even for zero bytes.
      if (count > 0) std::memcpy(array.data(), bytes.data(), bytes.size());
    } else {
      // Grows with the elements read, since the count alone doesn't prove that they arrived.
      for (uint32_t i = 0; i < count; ++i) array.push_back(Read<T>());
    }
  }
  template <class T>
  void Read(Nullable<T>& value) {
    value = Read<bool>() ? Nullable<T>(Read<T>()) : Nullable<T>(std::nullopt);
  }
  template <class Record>
    requires requires(Record& record, NetworkReader& reader) { record.Read(reader); }
  void Read(Record& record) {
    record.Read(*this);
  }

  template <class T>
  T Read() {
    T value{};
    Read(value);
    return value;
  }
  // The comma fold runs from left to right, so the arguments are filled in the order listed.
  template <class... Values>
  void ReadAll(Values&... values) {
    (Read(values), ...);
  }
  template <class Number>
  Number ReadFixed() {
    Number value;
    std::memcpy(&value, ReadBytes(sizeof value).data(), sizeof value);
    return value;
  }
  // The result points into the buffer given to the constructor and is valid only as long as that
  // is.
  std::span<const uint8_t> ReadBytes(size_t count);

  std::span<const uint8_t> Rest() const { return rest_; }
  bool IsAtEnd() const { return rest_.empty(); }
  void ExpectEnd() const;

 private:
  std::span<const uint8_t> rest_;
};

}  // namespace engine
