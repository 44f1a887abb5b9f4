/*
 * Relays the stages and toggles of a snapshot sequence and applies those received. While there is
 * no handler, the Perform methods keep the last stage and the last value of each toggle, and
 * SetActionHandler replays them as soon as a handler is set. ClearState drops the handler and
 * everything kept, so nothing from one model is replayed in the next.
 */
#include "collaboration/channels/NetworkedSnapshotsBehaviour.h"

#include <utility>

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
  // Hands the new handler the last active state, which may have changed while there was none. A
  // null handler does no harm here, since SetActiveState tests for it.
  SetActiveState(isActive_);
  if (!handler) return;
  // The stage comes first: the toggles were set in it.
  if (const auto stage = std::exchange(missedStage_, {})) Show(*stage);
  // The exchange empties the map first, so a later handler does not get the same toggles again.
  // They are replayed in key order, not in the order they arrived.
  for (const auto& [toggle, isOn] : std::exchange(missedToggles_, {})) Switch(toggle, isOn);
}

void NetworkedSnapshotsBehaviour::ClearState() {
  actionHandler_ = nullptr;  // the panel closes with the model before
  missedStage_.reset();
  missedToggles_.clear();
}

void NetworkedSnapshotsBehaviour::SetActiveState(bool isActive) {
  isActive_ = isActive;
  if (actionHandler_) actionHandler_->SetActiveState(isActive, false);
}

void NetworkedSnapshotsBehaviour::ShowStage(int stage) {
  // The relay is fetched for each send and goes through MaySend before it is used.
  if (const auto* relay = Owner().Get<NetworkedBehaviourManager>(); Channel::MaySend(relay))
    relay->IntActionServerRpc(NetworkedActionType::Snapshot, 0, SnapshotAction::ShowStage, stage);
}

void NetworkedSnapshotsBehaviour::SendToggle(SnapshotAction action, bool isOn) const {
  if (const auto* relay = Owner().Get<NetworkedBehaviourManager>(); Channel::MaySend(relay))
    relay->BoolActionServerRpc(NetworkedActionType::Snapshot, 0, action, isOn);
}

void NetworkedSnapshotsBehaviour::PerformBoolAction(int, int actionId, bool isOn) {
  const SnapshotAction toggle{actionId};
  // Ids outside the toggle range are dropped here, before they could be kept for a replay.
  if (toggle < SnapshotAction::ToggleAnnotations || toggle > SnapshotAction::ToggleHideAll) return;
  if (actionHandler_)
    Switch(toggle, isOn);
  else
    missedToggles_[toggle] = isOn;
}

void NetworkedSnapshotsBehaviour::PerformIntAction(int, int actionId, int stage) {
  if (SnapshotAction{actionId} != SnapshotAction::ShowStage) return;
  if (actionHandler_)
    Show(stage);
  else
    missedStage_ = stage;
}

void NetworkedSnapshotsBehaviour::Show(int stage) {
  // Stage 0 stands for home: Home() sends 0 and it ends in HandleActionHome, while stage 3 ends in
  // HandleActionShowStage(3). Callers make sure that there is a handler.
  stage == 0 ? actionHandler_->HandleActionHome() : actionHandler_->HandleActionShowStage(stage);
}

void NetworkedSnapshotsBehaviour::Switch(SnapshotAction toggle, bool isOn) {
  if (toggle == SnapshotAction::ToggleAnnotations) actionHandler_->HandleActionAnnotations(isOn);
  if (toggle == SnapshotAction::ToggleShowAll) actionHandler_->HandleActionShowAll(isOn);
  if (toggle == SnapshotAction::ToggleHideAll) actionHandler_->HandleActionHideAll(isOn);
}

}  // namespace brindlow
