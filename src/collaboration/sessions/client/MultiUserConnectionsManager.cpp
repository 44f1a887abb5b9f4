/*
 * Keeps the register of connected users by client id and tells listeners who comes and goes.
 */
#include "collaboration/sessions/client/MultiUserConnectionsManager.h"

#include "collaboration/sessions/client/ClientNetworkBehaviour.h"
#include "engine/data/Fields.h"

namespace brindlow {

COMPONENT(MultiUserConnectionsManager)

void MultiUserConnectionsManager::OnWake() {
  // The first to wake stays the instance, and a second one doesn't replace it.
  if (!Instance) Instance = this;
}

void MultiUserConnectionsManager::ClientConnected(ClientNetworkBehaviour& user) {
  // An id that is already present keeps its old entry, but the event is raised all the same.
  connections_.try_emplace(user.ClientID(), &user);
  UserConnected(&user);
}

void MultiUserConnectionsManager::ClientDisconnected(ClientNetworkBehaviour& user) {
  // Searches by object, not by id, so a user who was never entered can't remove somebody else's
  // entry.
  std::erase_if(connections_, [&](const auto& entry) { return entry.second.Get() == &user; });
  UserDisconnected(&user);
}

ClientNetworkBehaviour* MultiUserConnectionsManager::GetClient(engine::ClientId id) const {
  const auto found = connections_.find(id);
  return found == connections_.end() ? nullptr : found->second.Get();
}

}  // namespace brindlow
