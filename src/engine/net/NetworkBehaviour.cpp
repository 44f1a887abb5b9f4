/*
 * Answers who owns a network object and which role this peer has, either through the component
 * itself or for a scene object, by way of the network object on or above it.
 */
#include "engine/net/NetworkBehaviour.h"

#include "engine/core/Log.h"
#include "engine/net/NetworkManager.h"

namespace engine {
namespace {

const NetworkBehaviour* FindAbove(const SceneObject* object, std::string_view asked) {
  const auto* found = object ? object->GetInParents<NetworkBehaviour>(Reach::InactiveToo) : nullptr;
  if (!found) Log::Error("{} not found on {}", asked, object ? object->Name() : "null object!");
  return found;
}

}  // namespace

bool NetworkBehaviour::IsOwner() const {
  // Without the null test an unspawned object could seem to be the server's own, as its owner
  // starts as kServerClientId.
  return manager_ && manager_->LocalClientId() == ownerId_;
}

bool NetworkBehaviour::IsServer() const {
  return manager_ && manager_->IsServer();
}

bool NetworkBehaviour::IsClient() const {
  return manager_ && manager_->IsClient();
}

bool HasAuthority(const SceneObject* object) {
  const NetworkBehaviour* found = FindAbove(object, "HasAuthority");
  return found && found->IsOwner();
}

ClientId NetworkID(const SceneObject* object) {
  const NetworkBehaviour* found = FindAbove(object, "NetworkID");
  return found ? found->OwnerClientId() : 0;
}

}  // namespace engine
