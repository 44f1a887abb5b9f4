#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

// Marks a camera that the user moves by hand.
// In no scene yet.
class ManualCameraControl : public engine::Component {
  RECORD(ManualCameraControl);
};

}  // namespace brindlow
