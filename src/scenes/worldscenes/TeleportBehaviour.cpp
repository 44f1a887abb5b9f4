/*
 * Hands a world scene's teleport areas and points to whichever controller is passed in.
 */
#include "scenes/worldscenes/TeleportBehaviour.h"

#include "engine/data/Fields.h"
#include "input/locomotion/ITeleportController.h"

namespace brindlow {

COMPONENT(TeleportBehaviour, FIELD(teleportPoints_), FIELD(teleportAreas_))

void TeleportBehaviour::SetTeleportController(ITeleportController* controller) {
  // An empty list isn't passed on, so the controller's setter isn't called for it.
  if (!teleportAreas_.empty()) controller->SetTeleportAreas(teleportAreas_);
  if (!teleportPoints_.empty()) controller->SetTeleportPoints(teleportPoints_);
}

}  // namespace brindlow
