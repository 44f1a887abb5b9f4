#pragma once

#include <bit>
#include <cstdint>
#include <span>
#include <string>
#include <type_traits>
#include <vector>

#include "engine/data/Bytes.h"
#include "engine/math/Types.h"
#include "engine/net/Nullable.h"

namespace engine {

static_assert(std::endian::native == std::endian::little, "numbers are copied to the wire as they lie in memory");

// Encodes values for the network; NetworkReader reads them. docs/network.md has the table of encodings. A record takes
// part with the members `void Write(NetworkWriter&) const` and `void Read(NetworkReader&)`.
class NetworkWriter {
 public:
  void Write(bool value) { WriteFixed<uint8_t>(value); }
  void Write(uint8_t value) { WriteFixed(value); }
  void Write(float value) { WriteFixed(value); }
  void Write(Vec3 value) { WriteAll(value.x, value.y, value.z); }
  void Write(Color value) { WriteAll(value.r, value.g, value.b, value.a); }
  // Integers are packed, except as the elements of an array.
  void Write(int32_t value);
  void Write(uint32_t value);
  void Write(int64_t value);
  void Write(uint64_t value);
  void Write(const std::string& text);  // UTF-8 here, UTF-16 on the wire
  void Write(const char*) = delete;     // it would be taken for a bool

  template <class Enum>
    requires std::is_enum_v<Enum>
  void Write(Enum value) {
    WriteFixed(static_cast<std::underlying_type_t<Enum>>(value));
  }
  template <class T>
  void Write(const std::vector<T>& array) {
    WriteFixed(static_cast<uint32_t>(array.size()));
    if constexpr (std::is_same_v<T, uint8_t> || std::is_same_v<T, int32_t>) {
      WriteBytes({reinterpret_cast<const uint8_t*>(array.data()), array.size() * sizeof(T)});
    } else {
      for (const T& element : array) Write(element);
    }
  }
  template <class T>
  void Write(const Nullable<T>& value) {
    Write(!value.IsAbsent());
    if (!value.IsAbsent()) Write(value.Value());
  }
  template <class Record>
    requires requires(const Record& record, NetworkWriter& writer) { record.Write(writer); }
  void Write(const Record& record) {
    record.Write(*this);
  }

  template <class... Values>
  void WriteAll(const Values&... values) {
    (Write(values), ...);
  }
  template <class Number>
  void WriteFixed(Number value) {
    WriteBytes({reinterpret_cast<const uint8_t*>(&value), sizeof value});
  }
  void WriteBytes(std::span<const uint8_t> bytes) { bytes_.insert(bytes_.end(), bytes.begin(), bytes.end()); }

  const Bytes& Data() const { return bytes_; }
  Bytes Take() { return std::exchange(bytes_, {}); }

 private:
  Bytes bytes_;
};

}  // namespace engine
