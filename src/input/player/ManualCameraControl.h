#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

// Marks a camera that the person moves by hand.
class ManualCameraControl : public engine::Component {
  RECORD(ManualCameraControl);
};

}  // namespace brindlow
