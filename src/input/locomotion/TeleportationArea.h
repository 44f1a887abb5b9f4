#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

// Marks an object whose collider users may teleport onto.
class TeleportationArea : public engine::Component {
  RECORD(TeleportationArea);
};

}  // namespace brindlow
