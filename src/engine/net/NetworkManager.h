#pragma once

#include <map>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/net/NetworkBehaviour.h"
#include "engine/net/NetworkReader.h"
#include "engine/net/NetworkWriter.h"
#include "engine/net/Recipients.h"
#include "engine/net/Transport.h"

namespace engine {

// One end of a session, the server or a client: keeps the network objects, which are its children, and carries their
// calls and variables. It receives in its update and sends in its late update. Keep its scene object at the origin.
class NetworkManager : public Component {
  RECORD(NetworkManager);

 public:
  // The classes that can be spawned: the same list on every peer.
  void SetObjectClasses(std::vector<const ComponentClass*> classes) { classes_ = std::move(classes); }

  // Each is false when it runs already, or without a transport. The address is a numeric IPv4 one.
  bool StartClient(const std::string& address, uint16_t port);
  bool StartClient(std::unique_ptr<Transport> transport);
  bool StartServer(std::unique_ptr<Transport> transport);
  // Disconnects and discards what is queued. In the next update the objects despawn and ClientStopped or ServerStopped
  // is raised.
  void Shutdown();
  bool HasDelivered() const;  // all calls and variables that were sent so far, or the connection is gone

  bool IsServer() const { return role_ == Role::Server; }
  bool IsClient() const { return role_ == Role::Client; }
  bool IsListening() const { return transport_ != nullptr; }
  bool IsConnectedClient() const { return IsListening() && localId_ != kServerClientId; }  // the hello has come
  ClientId LocalClientId() const { return localId_; }

  // On the server, for each client, which by then has been sent every object. On a client, for itself, before any
  // object spawns.
  Event<ClientId> ClientConnected;
  // On the server, before what the client still owns is despawned. On a client: the server is lost or never answered.
  Event<ClientId> ClientDisconnected;
  Event<> ClientStopped, ServerStopped;  // the last event of a run, however it ended
  Event<> TransportFailure;              // the socket failed, or the server's messages can't be read

  // The unreliable lane, for voice: a packet may be lost or overtaken. Leaves at once.
  void SendUnreliable(std::span<const uint8_t> packet);                    // client
  void RelayUnreliable(ClientId sender, std::span<const uint8_t> packet);  // server: to all other clients
  Event<ClientId, std::span<const uint8_t>> UnreliableReceived;            // (the client that sent it, the packet)

  // Server only ------------------------------------------------------------------------------
  struct NetworkClient {
    Ref<NetworkBehaviour> PlayerObject;
  };
  const NetworkClient* FindClient(ClientId client) const;

  // An object that is not spawned yet, so that its variables can be set first.
  template <class T>
  T* Instantiate() {
    return static_cast<T*>(Instantiate(ComponentClass::Of<T>()));
  }
  void Spawn(NetworkBehaviour& object, ClientId owner = kServerClientId);
  void SpawnAsPlayerObject(NetworkBehaviour& object, ClientId owner);
  void ChangeOwnership(NetworkBehaviour& object, ClientId owner);
  void Despawn(NetworkBehaviour& object);

  // No caller yet.
  bool HasClient(ClientId client) const { return FindClient(client); }

 protected:
  void OnUpdate() override;
  void OnLateUpdate() override;
  void OnQuit() override { Shutdown(); }
  void OnDestroy() override { Shutdown(); }

 private:
  friend class NetworkVariableBase;
  friend class RemoteCall;
  enum class Role { None, Server, Client };
  enum class Message : uint8_t { Hello = 1, Spawn, Despawn, Ownership, Variable, Call };
  struct Peer {
    NetworkClient client;
    NetworkWriter outbox;  // the messages of this frame, which leave as one packet
  };

  bool Start(Role role, std::unique_ptr<Transport> transport);
  void FinishShutdown();
  NetworkBehaviour* Instantiate(const ComponentClass& objectClass);
  void Attach(NetworkBehaviour& object, uint32_t id, ClientId owner);
  void Remove(NetworkBehaviour& object);
  NetworkBehaviour* FindObject(uint32_t id) const;
  bool CheckOwner(const NetworkBehaviour& object, ClientId caller) const;

  void Send(Recipients recipients, const NetworkWriter& message);
  void Flush(ClientId id, Peer& peer);
  void SendSpawn(const NetworkBehaviour& object, Recipients recipients);
  void SendVariable(const NetworkVariableBase& variable, Recipients recipients);
  void SendCall(const RemoteCall& call, Recipients recipients, std::span<const uint8_t> arguments);

  void Take(const Transport::Event& event);
  void Welcome(ClientId client);
  void Lose(ClientId peer);
  void Fail();
  void ReceivePacket(const Transport::Event& event);
  void ReceiveMessage(ClientId sender, NetworkReader& message);
  void ReceiveHello(NetworkReader& message);
  void ReceiveSpawn(uint32_t id, NetworkReader& message);
  void ReceiveVariable(ClientId sender, NetworkBehaviour& object, NetworkReader& message);
  void ReceiveCall(ClientId sender, NetworkBehaviour& object, NetworkReader& message);

  std::vector<const ComponentClass*> classes_;
  Role role_ = Role::None;
  std::unique_ptr<Transport> transport_;
  ClientId localId_ = kServerClientId;
  std::map<ClientId, Peer> peers_;                     // on a client just the server
  std::map<uint32_t, Ref<NetworkBehaviour>> objects_;  // in the order of spawning
  uint32_t nextObjectId_ = 1;
};

}  // namespace engine
