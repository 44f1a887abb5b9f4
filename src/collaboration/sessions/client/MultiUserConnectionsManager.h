#pragma once

#include <map>

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/net/Transport.h"

namespace brindlow {

class ClientNetworkBehaviour;

// The other users of the session, each from the arrival of their avatar data. The local user is never among them.
class MultiUserConnectionsManager : public engine::Component {
  RECORD(MultiUserConnectionsManager);

 public:
  using Connections = std::map<engine::ClientId, engine::Ref<ClientNetworkBehaviour>>;
  static inline engine::Ref<MultiUserConnectionsManager> Instance;

  engine::Event<ClientNetworkBehaviour*> UserConnected;
  engine::Event<ClientNetworkBehaviour*> UserDisconnected;  // also if the avatar data never arrived
  engine::Event<> SessionHostChanged;

  void ClientConnected(ClientNetworkBehaviour& user);
  void ClientDisconnected(ClientNetworkBehaviour& user);
  void HostChanged() { SessionHostChanged(); }
  ClientNetworkBehaviour* GetClient(engine::ClientId id) const;
  const Connections& GetCurrentConnections() const { return connections_; }

 protected:
  void OnWake() override;

 private:
  Connections connections_;
};

}  // namespace brindlow
