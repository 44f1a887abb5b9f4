#pragma once

#include <cstdint>
#include <vector>

#include "ModelWriter.h"

namespace samples {

// A scenery that stands in the production hall: a platform with plain blocks in place of a workbench and a trolley.
ModelDescription Workshop();
// The definition of its "ungroup" experience, which names the detailed model of each block.
std::vector<uint8_t> WorkshopUngroup();

}  // namespace samples
