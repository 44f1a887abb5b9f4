#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <span>

#include "engine/render/gl/Device.h"

namespace engine {

// Allocates ranges of a growing buffer in the graphics card's memory. Adjacent free ranges are merged and reused.
class BufferPool {
 public:
  struct Range {
    uint32_t first = 0, count = 0;  // elements
  };

  BufferPool(gpu::Device& device, uint32_t elementBytes, size_t capacity);
  ~BufferPool();
  BufferPool(const BufferPool&) = delete;

  void Take(Range& range, size_t count);  // in place of what it was before
  void Free(Range& range);
  void Reserve(size_t count);  // grows at once by what is about to be taken
  void Write(const Range& range, std::span<const std::byte> bytes, size_t fromByte = 0);
  gpu::Handle Buffer() const { return buffer_; }

 private:
  void Grow(size_t capacity);
  void TakeOut(std::map<uint32_t, uint32_t>::iterator free);

  gpu::Device& device_;
  uint32_t elementBytes_;
  size_t capacity_;
  gpu::Handle buffer_;
  uint32_t end_ = 0;                                     // nothing beyond it was handed out
  std::map<uint32_t, uint32_t> free_;                    // start to count
  std::set<std::pair<uint32_t, uint32_t>> freeByCount_;  // count and start
};

}  // namespace engine
