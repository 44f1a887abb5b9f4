/*
 * Builds one entry for each listed channel and then routes calls to the controller in that entry.
 * Initialise has to run first, and needs the ClientServerManager to exist; before that the list is
 * empty and lookups find nothing. Entries without a controller stay in the list, so each method
 * checks for null before it forwards.
 */
#include "protocol/NetworkedActionManager.h"

#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "protocol/ClientServerManager.h"

namespace brindlow {

using namespace engine;

namespace {

using enum NetworkedActionType;
// The order here, which differs from the enum's numbers, is the order in which states are
// collected and sent to a late joiner. A type that is not listed, such as Visualization, never
// gets a controller.
constexpr std::pair<NetworkedActionType, std::string_view> kChannels[] = {
    {Layout, "Layout"},
    {Snapshot, "Snapshot"},
    {Measurement, "Measurement"},
    {HideShow, "HideShow"},
    {Animation, "Animation"},
    {Manipulation, "Manipulation"},
    {SwapMaterial, "SwapMaterial"},
    {Waypoints, "Waypoints"},
    {SwapComponent, "SwapComponent"},
    {ProductStructure, "ProductStructure"},
    {Undo, "Undo"},
};

}  // namespace

void NetworkedActionManager::Initialise() {
  if (!networkedControllers_.empty()) return;
  for (const auto& [type, name] : kChannels) {
    const ComponentClass* controllerClass = ClientServerManager::Instance()->GetBehaviourType(type);
    auto* controller = controllerClass ? CastComponent<INetworkedBehaviour>(Owner().Add(*controllerClass)) : nullptr;
    assert((controller || !controllerClass) && "a channel controller must be an INetworkedBehaviour");
    // Added even when the controller is null: the guard above then still sees a filled list, and
    // SetActiveState can report the gap.
    networkedControllers_.push_back({type, name, controller});
  }
}

INetworkedBehaviour* NetworkedActionManager::GetController(NetworkedActionType actionType) const {
  const auto found = std::ranges::find(networkedControllers_, actionType, &Entry::type);
  return found == networkedControllers_.end() ? nullptr : found->controller.Get();
}

void NetworkedActionManager::SetActiveState(bool isActive) {
  for (const Entry& entry : networkedControllers_) {
    if (entry.controller)
      entry.controller->SetActiveState(isActive);
    else
      Log::Error("[NetworkedActionManager] null controller found");
  }
}

void NetworkedActionManager::ClearStates() {
  for (const Entry& entry : networkedControllers_)
    if (entry.controller) entry.controller->ClearState();
}

INetworkedActionManager::States NetworkedActionManager::GetStatesOfSession() {
  States states;
  for (const Entry& entry : networkedControllers_) {
    if (!entry.controller) continue;
    // Only a missing state is left out; one of zero bytes is still included.
    if (std::optional<Bytes> state = entry.controller->GetState())
      states.emplace_back(static_cast<int>(entry.type), std::move(*state));
    else
      Log::Info("In GetStatesOfSession, GetState() for {}, returned null - not including in sessionStates", entry.name);
  }
  return states;
}

void NetworkedActionManager::PerformAction(int actionType, const INetworkedBehaviour::Action& action) {
  // The enum's underlying type is int, so the cast accepts any number a peer sends. An unknown one
  // matches no entry and the action is dropped silently, whereas SetState logs an error.
  if (auto* controller = GetController(NetworkedActionType{actionType})) controller->ReceiveAction(action);
}

void NetworkedActionManager::SendStateAlert(int actionType, int numberSegments) {
  if (auto* controller = GetController(NetworkedActionType{actionType})) controller->ReceiveStateAlert(numberSegments);
}

void NetworkedActionManager::SendChunk(int actionType, const Bytes& chunk) {
  if (auto* controller = GetController(NetworkedActionType{actionType})) controller->ReceiveChunk(chunk);
}

void NetworkedActionManager::SetState(int actionType, const Bytes& state) {
  if (auto* controller = GetController(NetworkedActionType{actionType})) return controller->SetState(state);
  Log::Error("[NetworkedActionManager] No controller for action {}", actionType);
}

}  // namespace brindlow
