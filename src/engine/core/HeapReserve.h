#pragma once

#include <cstddef>

namespace engine {

// Maps this much memory into the calling thread's heap and leaves it free. Arrays that grow during a frame then cause
// no page faults, which for a fresh megabyte can cost several milliseconds.
void ReserveHeap(size_t bytes);

}  // namespace engine
