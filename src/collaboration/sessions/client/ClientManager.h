#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "protocol/IClientServer.h"

namespace brindlow {

// Gives each network object that spawns on this client its companion in the application.
class ClientManager : public engine::Component, public IClientServer {
  RECORD(ClientManager);

 public:
  bool IsVerbose() const override;
  engine::Component* CreateBehaviour(const std::type_info& kind, engine::NetworkBehaviour& owner) override;
  const engine::ComponentClass* GetNetworkBehaviour(NetworkedActionType actionType) const override;
};

}  // namespace brindlow
