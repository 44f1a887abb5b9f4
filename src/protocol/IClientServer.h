#pragma once

#include <typeinfo>

#include "engine/core/ComponentClass.h"
#include "engine/net/NetworkBehaviour.h"
#include "protocol/NetworkedActionType.h"

namespace brindlow {

// What the network objects need from the program that they run in. The application and the session server each
// implement it.
class IClientServer {
 public:
  virtual ~IClientServer() = default;

  virtual bool IsVerbose() const = 0;
  // The companion of a network object that is spawning, or none. `kind` is the interface that it must implement:
  // typeid of IUserBehaviour, ICADModel, IPointerBehaviour, IAnchorBehaviour or INetworkedActionManager.
  virtual engine::Component* CreateBehaviour(const std::type_info& kind, engine::NetworkBehaviour& owner) = 0;
  // The class of a channel's controller, an INetworkedBehaviour, or none.
  virtual const engine::ComponentClass* GetNetworkBehaviour(NetworkedActionType actionType) const = 0;
};

}  // namespace brindlow
