/*
 * Gives the network manager the fixed list of component classes that make up a session.
 */
#include "protocol/RegisterSessionObjects.h"

#include "protocol/AnchorNetworkBehaviour.h"
#include "protocol/CADModelNetworkBehaviour.h"
#include "protocol/NetworkedBehaviourManager.h"
#include "protocol/PointerNetworkBehaviour.h"
#include "protocol/UserNetworkBehaviour.h"

namespace brindlow {

// The order must be the same on all peers. PointerNetworkBehaviour has index 3; a class inserted
// before it would make that 4 for the changed peers only.
void RegisterSessionObjects(engine::NetworkManager& manager) {
  using engine::ComponentClass;
  // Peers identify a class by its index in this list.
  manager.SetObjectClasses({&ComponentClass::Of<NetworkedBehaviourManager>(),
                            &ComponentClass::Of<CADModelNetworkBehaviour>(),
                            &ComponentClass::Of<UserNetworkBehaviour>(), &ComponentClass::Of<PointerNetworkBehaviour>(),
                            &ComponentClass::Of<AnchorNetworkBehaviour>()});
}

}  // namespace brindlow
