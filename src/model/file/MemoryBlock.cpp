/*
 * Allocates aligned memory whose size is rounded up to whole cache lines or huge pages.
 */
#include "model/file/MemoryBlock.h"

#include <sys/mman.h>

#include <cstdlib>
#include <new>

namespace brindlow {
namespace {

constexpr size_t kHugePage = 2 << 20;
constexpr size_t kCacheLine = 64;

size_t RoundUp(size_t size, size_t unit) {
  return (size + unit - 1) / unit * unit;
}

}  // namespace

MemoryBlock::MemoryBlock(size_t size) : size_(size) {
  size_t alignment = size < kHugePage ? kCacheLine : kHugePage;
  // aligned_alloc wants a multiple of the alignment: 100 bytes become 128, and 0 becomes 64.
  size_t whole = RoundUp(std::max<size_t>(size, 1), alignment);
  // A size near the top of size_t wraps around in RoundUp and comes out smaller.
  if (whole < size) throw std::bad_alloc();
  data_.reset(static_cast<std::byte*>(std::aligned_alloc(alignment, whole)));
  if (!data_) throw std::bad_alloc();
  if (alignment == kHugePage) madvise(data_.get(), whole, MADV_HUGEPAGE);  // a hint: it may be refused
}

void MemoryBlock::Free::operator()(std::byte* data) const {
  std::free(data);
}

}  // namespace brindlow
