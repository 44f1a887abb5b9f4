#pragma once

#include "ModelMaker.h"

namespace samples {

// All in one light grey, as most CAD data is: an engine block with fins, bores and recesses, and a room with
// cupboards. A cube on a post stands in the open and another in the room, for measuring the light on their faces.
ModelDescription GreyShapes();

}  // namespace samples
