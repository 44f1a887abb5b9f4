#pragma once

#include <cstdint>
#include <vector>

namespace samples {

// The "pmi.xml" of the bearing bracket: three views of the casting, and the bush as a part of its own.
std::vector<uint8_t> BracketPmi();

}  // namespace samples
