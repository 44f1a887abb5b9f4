/*
 * Keeps one manager for the whole process and forwards lookups to the implementation set last,
 * answering null while there is none.
 */
#include "protocol/ClientServerManager.h"

#include "engine/core/Log.h"

namespace brindlow {
namespace {

std::unique_ptr<ClientServerManager> instance;

}  // namespace

ClientServerManager::ClientServerManager() {
  engine::Log::Info("Created ClientServerManager");
}

ClientServerManager* ClientServerManager::Instance() {
  return instance.get();
}

void ClientServerManager::CreateInstance(IClientServer* implementation) {
  // A repeated call keeps the existing object, so pointers already obtained from Instance() stay
  // valid.
  if (!instance) instance.reset(new ClientServerManager);
  instance->implementation_ = implementation;
}

const engine::ComponentClass* ClientServerManager::GetBehaviourType(NetworkedActionType actionType) const {
  return implementation_ ? implementation_->GetNetworkBehaviour(actionType) : nullptr;
}

}  // namespace brindlow
