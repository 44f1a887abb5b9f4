/*
 * Sends component swaps, resets and pieces of a configuration text through the relay, and hands
 * arriving ones to the action handler. Swaps also come from the stored state, where LoadState
 * reads one AlternativeRecord after another and makes the same handler call as the live path.
 * Configuration segments take a separate route through Deliver and are not among the records that
 * LoadState reads.
 */
#include "collaboration/channels/NetworkedSwapComponentBehaviour.h"

#include "protocol/records/StateRecords.h"

namespace brindlow {

using Handler = ISwapComponentActionHandler;

void NetworkedSwapComponentBehaviour::OnWake() {
  Channel::OnWake();
  ApplicationManager::Instance().SetSwapComponentActionListener(this);
}

void NetworkedSwapComponentBehaviour::LoadAlternativeModel(int instanceID, int alternativeIndex,
                                                           const std::string& alternativeGUID) {
  Send(&Relay::IntStringActionServerRpc, instanceID, SwapComponentAction::LoadAlternativeModel, alternativeIndex,
       alternativeGUID);
}

void NetworkedSwapComponentBehaviour::ResetToOriginal(int instanceID) {
  Send(&Relay::BoolActionServerRpc, instanceID, SwapComponentAction::ResetModel, true);
}

void NetworkedSwapComponentBehaviour::RemoveModel(int instanceID) {
  Send(&Relay::BoolActionServerRpc, instanceID, SwapComponentAction::RemoveModel, true);
}

void NetworkedSwapComponentBehaviour::SetConfigurationXMLString(int totalSegments, int segmentIndex,
                                                                const std::string& configurationXMLString) {
  // The instance is 0 because the text belongs to no single component. The caller has already
  // split it: each call sends one segment with its index and the total.
  Send(&Relay::IntIntTextActionServerRpc, 0, SwapComponentAction::NewConfigurationString, totalSegments, segmentIndex,
       configurationXMLString);
}

// Receiving -------------------------------------------------------------------------------------------

void NetworkedSwapComponentBehaviour::PerformIntStringAction(int instance, int actionId, int alternative,
                                                             const std::string& text) {
  // Text that does not parse as a GUID leaves model empty, and the message is then dropped instead
  // of reaching the handler.
  const std::optional<engine::Guid> model = engine::Guid::Parse(text);
  if (SwapComponentAction{actionId} == SwapComponentAction::LoadAlternativeModel && model)
    Pass(&Handler::LoadAlternativeModel, instance, alternative, *model, true);
}

void NetworkedSwapComponentBehaviour::PerformBoolAction(int instance, int actionId, bool) {
  // The bool is sent as true and not read; the action id alone asks for the reset.
  if (SwapComponentAction{actionId} == SwapComponentAction::ResetModel) Pass(&Handler::ResetToOriginal, instance);
}

void NetworkedSwapComponentBehaviour::PerformIntIntStringAction(int, int actionId, int total, int index,
                                                                const std::string& segment) {
  // Each segment is handed on by itself with its index and the total, so joining them is left to
  // the handler. InState::No marks the delivery as no part of the stored state.
  if (SwapComponentAction{actionId} == SwapComponentAction::NewConfigurationString)
    Deliver([=, this] { Call(&Handler::ReceiveConfigurationXMLStringSegment, total, index, segment); }, InState::No);
}

engine::Task<> NetworkedSwapComponentBehaviour::LoadState(StateReader& reader) {
  while (!reader.IsAtEnd()) {
    const auto swap = reader.Read<AlternativeRecord>();
    // The last argument comes from the record here, whereas a live swap passes true.
    Call(&Handler::LoadAlternativeModel, swap.instance, swap.alternative, swap.model, swap.isActive);
    co_await engine::NextFrame();
  }
}

}  // namespace brindlow
