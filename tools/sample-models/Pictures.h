#pragma once

#include <cstdint>
#include <vector>

namespace samples {

// Pictures for textures, as PNG files.
std::vector<uint8_t> Nameplate();      // 8 : 5
std::vector<uint8_t> ConcreteFloor();  // tiles in both directions
}  // namespace samples
