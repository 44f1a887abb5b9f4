/*
 * Hands out ranges of one GPU buffer, counted in elements. Free ranges are kept twice, by start to
 * find neighbours and by count to find the best fit, and both must always hold the same ones. When
 * none fits, Take extends the used part at end_ and may replace the buffer by a larger one, so a
 * handle from Buffer() must be fetched again after Take or Reserve.
 */
#include "engine/render/BufferPool.h"

namespace engine {

BufferPool::BufferPool(gpu::Device& device, uint32_t elementBytes, size_t capacity)
    : device_(device),
      elementBytes_(elementBytes),
      capacity_(capacity),
      buffer_(device.CreateBuffer(capacity * elementBytes)) {}

BufferPool::~BufferPool() {
  device_.DeleteBuffer(buffer_);
}

void BufferPool::TakeOut(std::map<uint32_t, uint32_t>::iterator free) {
  freeByCount_.erase({free->second, free->first});
  free_.erase(free);
}

void BufferPool::Take(Range& range, size_t wanted) {
  // Freed first, so that the new range may reuse this space; the content isn't carried over.
  Free(range);
  const auto count = static_cast<uint32_t>(wanted);
  // The smallest that is large enough. Taking 10 from 16 free at 100 leaves 6 free at 110.
  if (const auto found = freeByCount_.lower_bound({count, 0}); found != freeByCount_.end()) {
    const auto [freeCount, first] = *found;
    TakeOut(free_.find(first));
    if (freeCount > count) {
      free_.emplace(first + count, freeCount - count);
      freeByCount_.emplace(freeCount - count, first + count);
    }
    range = {first, count};
    return;
  }
  range = {end_, count};
  // Must come before end_ moves, as Grow copies everything up to it.
  if (size_t{end_} + count > capacity_) Grow(std::max(size_t{end_} + count, capacity_ * 2));
  end_ += count;
}

void BufferPool::Free(Range& range) {
  // Empties the caller's range, so freeing it again does nothing.
  auto [first, count] = std::exchange(range, {});
  if (count == 0) return;
  auto next = free_.lower_bound(first);
  if (next != free_.end() && next->first == first + count) {
    count += next->second;
    // Steps on before the erasure makes the iterator invalid.
    TakeOut(next++);
  }
  if (next != free_.begin()) {
    const auto before = std::prev(next);
    if (before->first + before->second == first) {
      first = before->first;
      count += before->second;
      TakeOut(before);
    }
  }
  // With neighbours merged first, no free range is left touching end_; the used part simply
  // shrinks.
  if (first + count == end_) {
    end_ = first;
    return;
  }
  free_.emplace(first, count);
  freeByCount_.emplace(count, first);
}

void BufferPool::Reserve(size_t count) {
  // Counts just the room beyond end_, not the free ranges before it.
  if (end_ + count > capacity_) Grow(end_ + count);
}

void BufferPool::Grow(size_t capacity) {
  const gpu::Handle larger = device_.CreateBuffer(capacity * elementBytes_);
  device_.CopyBuffer(buffer_, 0, larger, 0, size_t{end_} * elementBytes_);
  device_.DeleteBuffer(buffer_);
  buffer_ = larger;
  capacity_ = capacity;
}

void BufferPool::Write(const Range& range, std::span<const std::byte> bytes, size_t fromByte) {
  device_.WriteBuffer(buffer_, size_t{range.first} * elementBytes_ + fromByte, bytes.data(), bytes.size());
}

}  // namespace engine
