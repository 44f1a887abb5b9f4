#include "engine/core/HeapReserve.h"

#include <algorithm>
#include <memory>
#include <vector>

namespace engine {

void ReserveHeap(size_t bytes) {
  constexpr size_t kPiece = 64 << 10;  // malloc would map larger ones apart from the heap
  using Piece = std::unique_ptr<char[]>;
  std::vector<Piece> pieces(bytes / kPiece + 1);
  for (Piece& piece : pieces) piece = std::make_unique<char[]>(kPiece);
  // The highest piece stays: malloc gives free memory at the heap's end back to the system.
  static Piece highest;
  highest = std::move(*std::ranges::max_element(pieces));
}

}  // namespace engine
