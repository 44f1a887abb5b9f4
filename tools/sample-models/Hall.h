#pragma once

#include "ModelMaker.h"

namespace samples {

// A production hall of 36 m by 20 m to walk in: x along its length, the floor at y = 0.
ModelDescription Hall();

}  // namespace samples
