#pragma once

#include <cstdint>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/net/Transport.h"

namespace engine {

class NetworkManager;
class NetworkVariableBase;
class RemoteCall;

// A network object: a component that the server spawns and of which every client gets a copy, each on a scene object
// of its own below the NetworkManager. Its NetworkVariable and RemoteCall members are what the copies share.
class NetworkBehaviour : public Component {
 public:
  bool IsSpawned() const { return manager_; }
  NetworkManager* Manager() const { return manager_; }  // none unless spawned
  uint32_t NetworkObjectId() const { return objectId_; }
  ClientId OwnerClientId() const { return ownerId_; }
  bool IsOwner() const;
  bool IsServer() const;
  bool IsClient() const;

 protected:
  // On a client the variables have their values by now. On the server no client knows of the object yet: variables
  // set here arrive with it, and remote calls must wait.
  virtual void OnNetworkSpawn() {}
  virtual void OnNetworkDespawn() {}  // the scene object is destroyed afterwards

 private:
  friend class NetworkManager;
  friend class NetworkVariableBase;
  friend class RemoteCall;

  Ref<NetworkManager> manager_;
  uint32_t objectId_ = 0;
  ClientId ownerId_ = kServerClientId;
  std::vector<NetworkVariableBase*> variables_;
  std::vector<RemoteCall*> calls_;
};

// Whether this peer owns the network object on or above the scene object. Logs an error when there is none.
bool HasAuthority(const SceneObject* object);
// The owner of that network object; 0, and an error in the log, when there is none.
ClientId NetworkID(const SceneObject* object);

}  // namespace engine
