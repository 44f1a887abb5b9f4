#include "engine/core/Pool.h"

#include <sys/mman.h>

namespace engine {
namespace {

constexpr size_t kStep = 16;
// Anything larger comes from the heap; all of it when the address sanitizer is to see uses after freeing.
#if __has_feature(address_sanitizer)
constexpr size_t kLargest = 0;
#else
constexpr size_t kLargest = 4096;
#endif
constexpr size_t kBlock = 2 << 20;  // one huge page
constexpr size_t kLargeBlock = 8 * kBlock;

struct FreePiece {
  FreePiece* next;
};

FreePiece* freePieces[kLargest / kStep + 1];
char* blockNext = nullptr;
char* blockEnd = nullptr;
size_t blocksTaken = 0;

// Huge pages make fresh memory several times cheaper to touch for the first time.
void TakeBlock() {
  const size_t size = blocksTaken < 8 ? kBlock : kLargeBlock;
  void* memory =
      mmap(nullptr, size + kBlock, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS | MAP_NORESERVE, -1, 0);
  if (memory == MAP_FAILED) throw std::bad_alloc();
  const auto address = (reinterpret_cast<uintptr_t>(memory) + kBlock - 1) & ~(kBlock - 1);
  blockNext = reinterpret_cast<char*>(address);
  blockEnd = blockNext + size;
  ++blocksTaken;
  madvise(blockNext, size, MADV_HUGEPAGE);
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
