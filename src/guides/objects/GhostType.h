#pragma once

#include <optional>

#include "engine/data/Record.h"
#include "guides/objects/ActivatorType.h"

namespace brindlow {

// How a part reaches its ghost: by hand (Normal), or by using a tool on the ghost's activator.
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

// None for Normal. The two enumerations share names, not numbers.
inline std::optional<ActivatorType> ActivatorOf(GhostType type) {
  return engine::ParseEnum<ActivatorType>(engine::EnumText(type));
}

}  // namespace brindlow
