/*
 * Lets parsers read bytes that are already in memory, which it neither copies nor owns.
 */
#pragma once

#include "model/file/ByteReader.h"

namespace brindlow {

class BytesInMemory final : public ByteSource {
 public:
  explicit BytesInMemory(std::span<const uint8_t> bytes) : bytes_(std::as_bytes(bytes)) {}
  uint64_t Size() const override { return bytes_.size(); }
  void Read(uint64_t offset, std::span<std::byte> target) const override {
    // Checking the offset first keeps the subtraction from wrapping, and offset + size is avoided
    // because it could overflow.
    assert(offset <= bytes_.size() && target.size() <= bytes_.size() - offset);
    std::copy_n(bytes_.begin() + static_cast<ptrdiff_t>(offset), target.size(), target.begin());
  }

 private:
  std::span<const std::byte> bytes_;
};

}  // namespace brindlow
