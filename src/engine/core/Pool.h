#pragma once

#include <cstddef>

namespace engine {

// Memory for the many small things of the scene: objects, components, coroutine frames. Freed pieces
// are used again for the same size and never given back to the system. Main thread only.
class Pool {
 public:
  static void* Allocate(size_t size);
  static void Free(void* memory, size_t size);
};

}  // namespace engine
