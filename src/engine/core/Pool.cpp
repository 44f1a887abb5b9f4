#include "engine/core/Pool.h"

#include <sys/mman.h>

#include <atomic>
#include <system_error>
#include <thread>

namespace engine {
namespace {

constexpr size_t kStep = 8;
constexpr size_t kWidestAlignment = 16;
// Anything larger comes from the heap; all of it when the address sanitizer is to see uses after freeing.
#if __has_feature(address_sanitizer)
constexpr size_t kLargest = 0;
#else
constexpr size_t kLargest = 4096;
#endif
constexpr size_t kBlock = 2 << 20;  // one huge page
constexpr size_t kPage = 4096;

struct FreePiece {
  FreePiece* next;
};

FreePiece* freePieces[kLargest / kStep + 1];
char* blockNext = nullptr;
char* blockEnd = nullptr;
std::atomic<char*> spareBlock = nullptr;
bool isSpareOrdered = false;

// Huge pages make fresh memory several times cheaper to touch for the first time. None when memory is out.
char* MapBlock() {
  void* memory = mmap(nullptr, 2 * kBlock, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS | MAP_NORESERVE, -1, 0);
  if (memory == MAP_FAILED) return nullptr;
  auto* block = reinterpret_cast<char*>((reinterpret_cast<uintptr_t>(memory) + kBlock - 1) & ~(kBlock - 1));
  madvise(block, kBlock, MADV_HUGEPAGE);
  return block;
}

// That first touch can take longer than a frame, so a thread does it for the next block. Not a job: routines, which
// jobs build on, are allocated here.
void PrepareSpareBlock() {
  if (isSpareOrdered) return;
  const auto prepare = [] {
    char* block = MapBlock();
    for (size_t i = 0; block && i < kBlock; i += kPage) static_cast<volatile char*>(block)[i] = 0;
    spareBlock = block;
  };
  try {
    std::thread(prepare).detach();
    isSpareOrdered = true;
  } catch (const std::system_error&) {  // no more threads: the next block is touched when it is used
  }
}

void TakeBlock() {
  char* block = spareBlock.exchange(nullptr);
  if (block) isSpareOrdered = false;
  if (!block && !(block = MapBlock())) throw std::bad_alloc();
  const bool isFirst = !blockEnd;  // small programs never need a second
  blockNext = block;
  blockEnd = block + kBlock;
  if (!isFirst) PrepareSpareBlock();
}

}  // namespace

void* Pool::Allocate(size_t size) {
  size = (size + kStep - 1) & ~(kStep - 1);
  if (size > kLargest) return ::operator new(size);
  FreePiece*& first = freePieces[size / kStep];
  if (first) {
    FreePiece* piece = first;
    first = piece->next;
    return piece;
  }
  if (static_cast<size_t>(blockEnd - blockNext) < size) TakeBlock();
  // Only what has a multiple of the widest alignment as its size can need it: the rest fills the block from its end.
  if (size % kWidestAlignment != 0) return blockEnd -= size;
  char* memory = blockNext;
  blockNext += size;
  return memory;
}

void Pool::Free(void* memory, size_t size) {
  size = (size + kStep - 1) & ~(kStep - 1);
  if (size > kLargest) return ::operator delete(memory);
  auto* piece = static_cast<FreePiece*>(memory);
  piece->next = freePieces[size / kStep];
  freePieces[size / kStep] = piece;
}

}  // namespace engine
