/*
 * Registers a component without fields: its presence alone marks the object.
 */
#include "input/locomotion/TeleportationArea.h"

#include "engine/data/Fields.h"

namespace brindlow {

COMPONENT(TeleportationArea)

}  // namespace brindlow
