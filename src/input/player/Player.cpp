// Components that only mark a part of the player rig.
#include "engine/data/Fields.h"
#include "engine/physics/Collider.h"
#include "input/player/ManualCameraControl.h"
#include "input/player/PlayerCollider.h"
#include "input/player/PlayerManager.h"
#include "shell/ApplicationManager.h"

namespace brindlow {

COMPONENT(ManualCameraControl)
COMPONENT(PlayerCollider)
COMPONENT(PlayerManager)

void PlayerCollider::OnWake() {
  Instance = this;
  // Looked up once, on the marker's own object, so the collider must already be there when this
  // wakes.
  collider_ = Owner().Get<engine::Collider>();
}

void PlayerManager::OnWake() {
  Instance = this;
  // Hands over this object along with the status; OnDestroy reports null in its place, because the
  // object is going away.
  ApplicationManager::Instance().SetPlayerManagerReadyStatus(true, this);
}

void PlayerManager::OnDestroy() {
  ApplicationManager::Instance().SetPlayerManagerReadyStatus(false, nullptr);
}

}  // namespace brindlow
