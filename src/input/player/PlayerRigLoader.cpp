/*
 * Moves an existing player to this object's pose, or creates the rig from its template if there is
 * neither a player nor a rig yet.
 */
#include "input/player/PlayerRigLoader.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "input/player/PlayerManager.h"
#include "input/player/VQPlayerManager.h"

namespace brindlow {

COMPONENT(PlayerRigLoader, FIELD(rig_))

void PlayerRigLoader::OnWake() {
  if (VQPlayerManager* player = VQPlayerManager::Instance) {
    player->SetEntry({Owner().Position(), Owner().Rotation()});
    player->TeleportToPoint(Owner().Position(), Owner().Rotation(), PlayerPositioningType::FeetPosition);
  } else if (!PlayerManager::Instance && rig_) {
    // Without this the rig would go when its scene is unloaded.
    Owner().World().KeepAcrossLoads(rig_->Make());
  }
}

}  // namespace brindlow
