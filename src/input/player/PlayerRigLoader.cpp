#include "input/player/PlayerRigLoader.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "input/player/PlayerManager.h"

namespace brindlow {

COMPONENT(PlayerRigLoader, FIELD(rig_))

void PlayerRigLoader::OnWake() {
  if (PlayerManager::Instance || !rig_) return;
  Owner().World().KeepAcrossLoads(rig_->Make());
}

}  // namespace brindlow
