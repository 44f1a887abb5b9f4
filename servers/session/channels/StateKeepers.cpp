/*
 * Picks the component class that gathers the state of a given channel, or a null pointer for a
 * channel that has none. The keeper headers are needed here because the classes are named as
 * template arguments.
 */
#include "StateKeepers.h"

#include "AnimationKeeper.h"
#include "HideShowKeeper.h"
#include "LayoutKeeper.h"
#include "ManipulationKeeper.h"
#include "MaterialKeeper.h"
#include "MeasurementKeeper.h"
#include "OutlineKeeper.h"
#include "SwapKeeper.h"
#include "UndoKeeper.h"
#include "WaypointsKeeper.h"

namespace brindlow::server {

const engine::ComponentClass* StateKeeperOf(NetworkedActionType channel) {
  using engine::ComponentClass;
  using enum NetworkedActionType;
  // There is no default branch, so a compiler with switch warnings on can point out a channel that
  // has been added to the enumeration but not here.
  switch (channel) {
    case Layout:
      return &ComponentClass::Of<LayoutKeeper>();
    case Animation:
      return &ComponentClass::Of<AnimationKeeper>();
    case Measurement:
      return &ComponentClass::Of<MeasurementKeeper>();
    case HideShow:
      return &ComponentClass::Of<HideShowKeeper>();
    case Manipulation:
      return &ComponentClass::Of<ManipulationKeeper>();
    case SwapMaterial:
      return &ComponentClass::Of<MaterialKeeper>();
    case Waypoints:
      return &ComponentClass::Of<WaypointsKeeper>();
    case SwapComponent:
      return &ComponentClass::Of<SwapKeeper>();
    case ProductStructure:
      return &ComponentClass::Of<OutlineKeeper>();
    case Undo:
      return &ComponentClass::Of<UndoKeeper>();
    case Snapshot:  // has no state
    case Visualization:
    case None:
      break;
  }
  return nullptr;
}

}  // namespace brindlow::server
