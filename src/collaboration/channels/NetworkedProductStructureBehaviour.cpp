/*
 * Sends outline changes through the relay and applies those that arrive live or lie in the stored
 * state. Each change uses the relay call whose parameters fit it, and the Perform method of the
 * same shape checks the action id before it passes the values to the handler. LoadState takes
 * another way to the same handler: it reads typed records and picks the call by the type of the
 * record.
 */
#include "collaboration/channels/NetworkedProductStructureBehaviour.h"

#include "protocol/records/Overloaded.h"
#include "protocol/records/StateRecords.h"

namespace brindlow {

using Handler = IProductStructureActionHandler;

void NetworkedProductStructureBehaviour::OnWake() {
  Channel::OnWake();
  ApplicationManager::Instance().SetProductStructureActionListener(this);
}

void NetworkedProductStructureBehaviour::SetOutlineState(int instanceId, const std::string& path, bool visibility) {
  Send(&Relay::BoolStringActionServerRpc, instanceId, ProductStructureAction::SetOutlineState, visibility, path);
}

void NetworkedProductStructureBehaviour::SetOutlineColour(int instanceId, const std::string& path,
                                                          engine::Color colour) {
  // The order of the two texts matters, because PerformAnyAction reads the path from strings[0]
  // and the colour from strings[1]. Red 1, green 0.5 and blue 0 become "1,0.5,0"; alpha is not
  // sent.
  const std::vector<std::string> texts{path, fmt::format("{:.7G},{:.7G},{:.7G}", colour.r, colour.g, colour.b)};
  Send(&Relay::AnyActionServerRpc, instanceId, ProductStructureAction::SetOutlineColour, std::nullopt, std::nullopt,
       texts, std::nullopt);
}

void NetworkedProductStructureBehaviour::RemoveOutlineChanges(int instanceId) {
  // The true is filler: the receiver leaves the bool unnamed and needs just the action id and the
  // instance.
  Send(&Relay::BoolActionServerRpc, instanceId, ProductStructureAction::RemoveOutlineChanges, true);
}

// Receiving -------------------------------------------------------------------------------------------

void NetworkedProductStructureBehaviour::PerformBoolAction(int instance, int actionId, bool) {
  if (ProductStructureAction{actionId} == ProductStructureAction::RemoveOutlineChanges)
    Pass(&Handler::WithdrawOutlines, instance);
}

void NetworkedProductStructureBehaviour::PerformBoolStringAction(int instance, int actionId, bool isOn,
                                                                 const std::string& path) {
  if (ProductStructureAction{actionId} == ProductStructureAction::SetOutlineState)
    Pass(&Handler::SetOutlineState, instance, path, isOn);
}

void NetworkedProductStructureBehaviour::PerformAnyAction(int instance, int actionId, const std::vector<bool>&,
                                                          const std::vector<int>&,
                                                          const std::vector<std::string>& strings,
                                                          const std::vector<engine::Vec3>&) {
  // Both texts are read below, so a message with fewer than two is dropped. The colour is handed
  // on as text, not parsed here.
  if (ProductStructureAction{actionId} == ProductStructureAction::SetOutlineColour && strings.size() >= 2)
    Pass(&Handler::SetOutlineColour, instance, strings[0], strings[1]);
}

engine::Task<> NetworkedProductStructureBehaviour::LoadState(StateReader& reader) {
  // An outline record holds no flag, so its presence means "on" and true is passed. std::visit
  // needs a lambda here for every type that OutlineRecord can hold.
  const Overloaded apply{
      [this](const OutlineOnRecord& on) { Call(&Handler::SetOutlineState, on.instance, on.path, true); },
      [this](const OutlineColourRecord& to) { Call(&Handler::SetOutlineColour, to.instance, to.path, to.colour); }};
  while (!reader.IsAtEnd()) {
    // When no record comes back, the step is skipped and the loop goes on with the next one.
    if (const auto record = reader.ReadTyped<OutlineRecord>()) std::visit(apply, *record);
    co_await engine::NextFrame();
  }
}

}  // namespace brindlow
