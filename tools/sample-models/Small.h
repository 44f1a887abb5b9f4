#pragma once

#include "ModelMaker.h"

namespace samples {

ModelDescription Bracket();  // a single part
ModelDescription Scan();     // 600,000 coloured points: a corner of a hall with tanks, as a laser scanner sees it

}  // namespace samples
