#pragma once

#include "ModelMaker.h"

namespace samples {

ModelDescription Bracket();       // a single part
ModelDescription Scan();          // 600,000 coloured points: a corner of a hall with tanks, as a laser scanner sees it
std::vector<uint8_t> HallScan();  // the production hall as a PTS file of 500,000 points

}  // namespace samples
