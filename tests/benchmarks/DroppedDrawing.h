#pragma once

#include <cstdlib>

namespace bench {

// Chooses a graphics driver that drops what it is given, for this process and those it starts.
inline void DropDrawing() {
  setenv("GALLIUM_NOOP", "1", 1);
  setenv("GALLIUM_THREAD", "0", 1);  // that driver crashes with a thread of its own
}

}  // namespace bench
