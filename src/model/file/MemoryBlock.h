#pragma once

#include <cstddef>
#include <memory>
#include <span>

namespace brindlow {

// Uninitialised memory for large arrays, in huge pages if it is large enough: first access to those costs a tenth of
// that to ordinary pages.
class MemoryBlock {
 public:
  explicit MemoryBlock(size_t size);  // throws std::bad_alloc
  std::span<std::byte> Bytes() const { return {data_.get(), size_}; }

 private:
  struct Free {
    void operator()(std::byte* data) const;
  };
  std::unique_ptr<std::byte, Free> data_;
  size_t size_;
};

}  // namespace brindlow
