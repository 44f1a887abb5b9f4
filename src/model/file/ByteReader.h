#pragma once

#include <cstddef>
#include <cstdint>
#include <cstring>
#include <span>
#include <stdexcept>
#include <string>

#include "engine/math/Types.h"

namespace brindlow {

// Walks the bytes of a model file. Every read is checked against the bytes left and throws at the end.
class ByteReader {
 public:
  explicit ByteReader(std::span<const std::byte> bytes) : next_(bytes.data()), end_(bytes.data() + bytes.size()) {}

  size_t Left() const { return static_cast<size_t>(end_ - next_); }

  const std::byte* Skip(uint64_t size) {
    if (size > Left()) throw std::runtime_error("The model file ends too early");
    return std::exchange(next_, next_ + size);
  }

  template <class T>
  T Read() {
    T value;
    std::memcpy(&value, Skip(sizeof(T)), sizeof(T));
    return value;
  }

  float ReadFinite() {
    float value = Read<float>();
    if (!std::isfinite(value)) throw std::runtime_error("The model file holds a number that is not finite");
    return value;
  }

  engine::Vec3 ReadVector() {
    float x = ReadFinite(), y = ReadFinite();
    return {x, y, ReadFinite()};
  }

  // A count of entries that take at least `entrySize` bytes each.
  uint32_t ReadCount(size_t entrySize) {
    auto count = Read<int32_t>();
    if (count < 0) throw std::runtime_error("The model file holds a negative count");
    if (static_cast<uint64_t>(count) * entrySize > Left()) {
      throw std::runtime_error("The model file holds a count beyond its end");
    }
    return static_cast<uint32_t>(count);
  }

  std::string ReadText();

 private:
  const std::byte* next_;
  const std::byte* end_;
};

}  // namespace brindlow
