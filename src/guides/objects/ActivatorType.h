/*
 * Names the kinds of tool activator and the hand tools, each enum with a list of its names for
 * conversion from and to text.
 */
#pragma once

#include "engine/data/Record.h"

namespace brindlow {

// What is to be done at a tool activator.
enum class ActivatorType {
  FlatScrewdriverClockwise,
  FlatScrewdriverAntiClockwise,
  PhillipsScrewdriverClockwise,
  PhillipsScrewdriverAntiClockwise,
  PistolGun,
  AdjustableWrench,
  Combiwrench,
  Cloth,
  Pliers
};
// A new value must be added here too.
ENUM_NAMES(ActivatorType, FlatScrewdriverClockwise, FlatScrewdriverAntiClockwise, PhillipsScrewdriverClockwise,
           PhillipsScrewdriverAntiClockwise, PistolGun, AdjustableWrench, Combiwrench, Cloth, Pliers)

// The hand tools.
enum class GuidesTool { Cloth, Combiwrench, Pliers, FlatScrewdriver, PhillipsScrewdriver, PistolGun, AdjustableWrench };
// The numbers of the two enums don't match, so one can't be cast to the other: Cloth is 0 here but
// 7 in ActivatorType.
ENUM_NAMES(GuidesTool, Cloth, Combiwrench, Pliers, FlatScrewdriver, PhillipsScrewdriver, PistolGun, AdjustableWrench)

}  // namespace brindlow
