#pragma once

#include "ModelMaker.h"

namespace samples {

// 20,000 parts, each of its own shape, of 10 million triangles in all: a process plant of 200 units.
ModelDescription Plant();

}  // namespace samples
