/*
 * Sends material changes, resets and the choice of a configuration through the relay, and applies
 * received ones to the action handler. Selection modes travel as plain ints and materials as text,
 * so the receiving methods turn the ints back into modes and pass the text on as it is. LoadState
 * makes the same handler calls from typed records, in the order in which they were stored.
 */
#include "collaboration/channels/NetworkedSwapMaterialBehaviour.h"

#include "manipulation/materials/MaterialValues.h"
#include "protocol/records/Overloaded.h"
#include "protocol/records/StateRecords.h"

namespace brindlow {

using engine::Log;
using Handler = ISwapMaterialActionHandler;

void NetworkedSwapMaterialBehaviour::OnWake() {
  Channel::OnWake();
  ApplicationManager::Instance().SetSwapMaterialActionListener(this);
}

void NetworkedSwapMaterialBehaviour::ResetMaterials() {
  // Instance and value are both filler here: the receiver acts on the action id alone.
  Send(&Relay::IntActionServerRpc, 0, SwapMaterialAction::ResetMaterials, 0);
}

void NetworkedSwapMaterialBehaviour::ResetMaterial(const std::string& path, MaterialSelectionMode selectionMode) {
  // The mode is rebuilt from this int on the other side, so the numeric values of
  // MaterialSelectionMode are part of the message format and must be the same for everybody in the
  // session.
  Send(&Relay::IntStringActionServerRpc, 0, SwapMaterialAction::ResetMaterial, static_cast<int>(selectionMode), path);
}

void NetworkedSwapMaterialBehaviour::ChangeMaterial(int instanceId, const std::string& path,
                                                    MaterialSelectionMode selectionMode,
                                                    const engine::Material& material) {
  // MaterialValues reduces the material to text, so the engine object itself is not sent. The
  // receiver does not read the instance; the path names the target.
  Send(&Relay::StringIntStringActionServerRpc, instanceId, SwapMaterialAction::ChangeMaterial, path,
       static_cast<int>(selectionMode), MaterialValues::Of(material).Text());
}

void NetworkedSwapMaterialBehaviour::ChangeConfiguration(int index) {
  Send(&Relay::IntActionServerRpc, 0, SwapMaterialAction::ChangeConfiguration, index);
}

void NetworkedSwapMaterialBehaviour::RemoveMaterialChanges(int instanceId) {
  Send(&Relay::IntActionServerRpc, instanceId, SwapMaterialAction::RemoveMaterialChanges, 0);
}

// Receiving -------------------------------------------------------------------------------------------

void NetworkedSwapMaterialBehaviour::PerformIntAction(int instance, int actionId, int value) {
  // The three ids exclude one another, so at most one of these calls is made, and an unknown id
  // does nothing. The value matters just for ChangeConfiguration and the instance just for
  // RemoveMaterialChanges.
  const SwapMaterialAction action{actionId};
  if (action == SwapMaterialAction::ResetMaterials) Pass(&Handler::ResetMaterials);
  if (action == SwapMaterialAction::ChangeConfiguration) Pass(&Handler::ChangeConfiguration, value);
  if (action == SwapMaterialAction::RemoveMaterialChanges) Pass(&Handler::WithdrawPaint, instance);
}

void NetworkedSwapMaterialBehaviour::PerformIntStringAction(int, int actionId, int mode, const std::string& path) {
  if (SwapMaterialAction{actionId} == SwapMaterialAction::ResetMaterial)
    Pass(&Handler::ResetMaterial, path, MaterialSelectionMode{mode});
}

void NetworkedSwapMaterialBehaviour::PerformStringIntStringAction(int, int actionId, const std::string& path, int mode,
                                                                  const std::string& material) {
  if (SwapMaterialAction{actionId} == SwapMaterialAction::ChangeMaterial)
    Pass(&Handler::ChangeMaterial, path, MaterialSelectionMode{mode}, material);
}

engine::Task<> NetworkedSwapMaterialBehaviour::LoadState(StateReader& reader) {
  // std::visit picks the lambda by the type of the record, so a new type in MaterialRecord needs a
  // lambda here too.
  const Overloaded apply{[this](const MaterialResetRecord& reset) {
                           Call(&Handler::ResetMaterial, reset.path, MaterialSelectionMode{reset.mode});
                           // Logged for each replayed record, here and in the two lambdas below,
                           // so these warnings are no sign of a failure.
                           Log::Warning("Change Material LoadState - Reset Material Command");
                         },
                         [this](const MaterialChangeRecord& change) {
                           Call(&Handler::ChangeMaterial, change.path, MaterialSelectionMode{change.mode},
                                change.material);
                           Log::Warning("Change Material LoadState - Change Material Command");
                         },
                         [this](const MaterialConfigurationRecord& configuration) {
                           Call(&Handler::ChangeConfiguration, configuration.index);
                           Log::Warning("Change Material LoadState - Change Configuration Command");
                         }};
  while (!reader.IsAtEnd()) {
    // Order counts: a change and then a reset of the same path must be replayed that way round, or
    // the path would end up painted. A step that yields no record is skipped.
    if (const auto record = reader.ReadTyped<MaterialRecord>()) std::visit(apply, *record);
    co_await engine::NextFrame();
  }
}

}  // namespace brindlow
