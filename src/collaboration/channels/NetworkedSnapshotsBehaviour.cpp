#include "collaboration/channels/NetworkedSnapshotsBehaviour.h"

#include "collaboration/channels/Channel.h"
#include "engine/core/SceneObject.h"
#include "protocol/NetworkedActionType.h"
#include "protocol/NetworkedBehaviourManager.h"
#include "shell/ApplicationManager.h"

namespace brindlow {

void NetworkedSnapshotsBehaviour::OnWake() {
  ApplicationManager::Instance().SetSnapshotActionListener(this);
}

void NetworkedSnapshotsBehaviour::SetActionHandler(ISnapshotActionHandler* handler) {
  actionHandler_ = handler;
  SetActiveState(isActive_);
}

void NetworkedSnapshotsBehaviour::SetActiveState(bool isActive) {
  isActive_ = isActive;
  if (actionHandler_) actionHandler_->SetActiveState(isActive, false);
}

void NetworkedSnapshotsBehaviour::ShowStage(int stage) {
  if (const auto* relay = Owner().Get<NetworkedBehaviourManager>(); Channel::MaySend(relay))
    relay->IntActionServerRpc(NetworkedActionType::Snapshot, 0, SnapshotAction::ShowStage, stage);
}

void NetworkedSnapshotsBehaviour::SendToggle(SnapshotAction action, bool isOn) const {
  if (const auto* relay = Owner().Get<NetworkedBehaviourManager>(); Channel::MaySend(relay))
    relay->BoolActionServerRpc(NetworkedActionType::Snapshot, 0, action, isOn);
}

void NetworkedSnapshotsBehaviour::PerformBoolAction(int, int actionId, bool isOn) {
  if (!actionHandler_) return;
  const SnapshotAction action{actionId};
  if (action == SnapshotAction::ToggleAnnotations) actionHandler_->HandleActionAnnotations(isOn);
  if (action == SnapshotAction::ToggleShowAll) actionHandler_->HandleActionShowAll(isOn);
  if (action == SnapshotAction::ToggleHideAll) actionHandler_->HandleActionHideAll(isOn);
}

void NetworkedSnapshotsBehaviour::PerformIntAction(int, int actionId, int stage) {
  if (!actionHandler_ || SnapshotAction{actionId} != SnapshotAction::ShowStage) return;
  stage == 0 ? actionHandler_->HandleActionHome() : actionHandler_->HandleActionShowStage(stage);
}

}  // namespace brindlow
