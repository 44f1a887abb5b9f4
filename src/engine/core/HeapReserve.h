#pragma once

#include <cstddef>

namespace engine {

// Touches so much of the calling thread's heap and leaves it free. Arrays that grow in a frame then find memory that is
// mapped already: the page faults of a fresh megabyte can cost several milliseconds.
void ReserveHeap(size_t bytes);

}  // namespace engine
