/*
 * Maps a channel number to the component class that handles it on the client, by a plain switch
 * that keeps no state. Callers have to allow for a null result.
 */
#include "collaboration/channels/ChannelControllers.h"

#include "collaboration/channels/NetworkedAnimationBehaviour.h"
#include "collaboration/channels/NetworkedHideShowBehaviour.h"
#include "collaboration/channels/NetworkedLayoutBehaviour.h"
#include "collaboration/channels/NetworkedManipulationBehaviour.h"
#include "collaboration/channels/NetworkedMeasurementsBehaviour.h"
#include "collaboration/channels/NetworkedProductStructureBehaviour.h"
#include "collaboration/channels/NetworkedSnapshotsBehaviour.h"
#include "collaboration/channels/NetworkedSwapComponentBehaviour.h"
#include "collaboration/channels/NetworkedSwapMaterialBehaviour.h"
#include "collaboration/channels/NetworkedUndoBehaviour.h"
#include "collaboration/channels/NetworkedWaypointsBehaviour.h"

namespace brindlow {

const engine::ComponentClass* ChannelControllerOf(NetworkedActionType channel) {
  using engine::ComponentClass;
  using enum NetworkedActionType;
  // There is no default, so a number outside the enum matches no case and reaches the final
  // return, as None does. A new channel needs a case here and the include of its behaviour;
  // without the case it gets null.
  switch (channel) {
    case Layout:
      return &ComponentClass::Of<NetworkedLayoutBehaviour>();
    case Snapshot:
      return &ComponentClass::Of<NetworkedSnapshotsBehaviour>();
    case Animation:
      return &ComponentClass::Of<NetworkedAnimationBehaviour>();
    case Measurement:
      return &ComponentClass::Of<NetworkedMeasurementsBehaviour>();
    case HideShow:
      return &ComponentClass::Of<NetworkedHideShowBehaviour>();
    case Manipulation:
      return &ComponentClass::Of<NetworkedManipulationBehaviour>();
    case SwapMaterial:
      return &ComponentClass::Of<NetworkedSwapMaterialBehaviour>();
    case Waypoints:
      return &ComponentClass::Of<NetworkedWaypointsBehaviour>();
    case SwapComponent:
      return &ComponentClass::Of<NetworkedSwapComponentBehaviour>();
    case ProductStructure:
      return &ComponentClass::Of<NetworkedProductStructureBehaviour>();
    case Undo:
      return &ComponentClass::Of<NetworkedUndoBehaviour>();
    // This is a named channel, yet it has no controller here and yields null like None.
    case Visualization:
    case None:
      break;
  }
  return nullptr;
}

}  // namespace brindlow
