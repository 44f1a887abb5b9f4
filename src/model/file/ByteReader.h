#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/math/Types.h"

namespace brindlow {

// Bytes that any number of threads read at once.
class ByteSource {
 public:
  virtual ~ByteSource() = default;
  virtual uint64_t Size() const = 0;
  // Fills the target. Throws when the source can't, as a file that was cut since it was opened.
  virtual void Read(uint64_t offset, std::span<std::byte> target) const = 0;
};

// Walks the bytes of a model file. It looks at them through a small window, so that skipping the large
// arrays costs nothing. Every read is checked against the bytes left and throws at the end.
class ByteReader {
 public:
  explicit ByteReader(const ByteSource& source) : source_(source) {}

  uint64_t Position() const { return position_; }
  uint64_t Left() const { return source_.Size() - position_; }

  // Gives the place of what was skipped.
  uint64_t Skip(uint64_t size) {
    if (size > Left()) throw std::runtime_error("The model file ends too early");
    return std::exchange(position_, position_ + size);
  }

  template <class T>
  T Read() {
    T value;
    Read(std::as_writable_bytes(std::span(&value, 1)));
    return value;
  }
  void Read(std::span<std::byte> target);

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
  static constexpr size_t kWindow = 4096;

  const ByteSource& source_;
  uint64_t position_ = 0;
  std::vector<std::byte> window_;
  uint64_t windowStart_ = 0;
};

}  // namespace brindlow
