#pragma once

#include "engine/data/Record.h"

namespace brindlow {

// How a ghost is reached: by hand, or by using this tool on the ghost's activator. Matches ActivatorType by name only.
enum class GhostType {
  Normal,
  FlatScrewdriverClockwise,
  FlatScrewdriverAntiClockwise,
  PhillipsScrewdriverClockwise,
  PhillipsScrewdriverAntiClockwise,
  PistolGun,
  AdjustableWrench,
  Combiwrench,
  Pliers
};
ENUM_NAMES(GhostType, Normal, FlatScrewdriverClockwise, FlatScrewdriverAntiClockwise, PhillipsScrewdriverClockwise,
           PhillipsScrewdriverAntiClockwise, PistolGun, AdjustableWrench, Combiwrench, Pliers)

}  // namespace brindlow
