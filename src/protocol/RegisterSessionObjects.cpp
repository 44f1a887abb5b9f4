#include "protocol/RegisterSessionObjects.h"

#include "protocol/AnchorNetworkBehaviour.h"
#include "protocol/CADModelNetworkBehaviour.h"
#include "protocol/NetworkedBehaviourManager.h"
#include "protocol/PointerNetworkBehaviour.h"
#include "protocol/UserNetworkBehaviour.h"

namespace brindlow {

void RegisterSessionObjects(engine::NetworkManager& manager) {
  using engine::ComponentClass;
  // The place in this list goes over the network.
  manager.SetObjectClasses({&ComponentClass::Of<NetworkedBehaviourManager>(),
                            &ComponentClass::Of<CADModelNetworkBehaviour>(),
                            &ComponentClass::Of<UserNetworkBehaviour>(), &ComponentClass::Of<PointerNetworkBehaviour>(),
                            &ComponentClass::Of<AnchorNetworkBehaviour>()});
}

}  // namespace brindlow
