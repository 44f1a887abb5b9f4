#pragma once

#include "engine/core/Component.h"
#include "engine/core/Ref.h"

namespace brindlow {

class NetworkedActionManager;

// Binds the channels to those features that live as long as the session. Layouts, snapshot sequences, waypoints and
// component swaps bind themselves when they load. (ClientNetworkBehaviour stands for a user.)
class ClientNetworkedBehaviour : public engine::Component {
 public:
  void LinkManager(NetworkedActionManager& manager);
  void InitializeControllers();

 private:
  engine::Ref<NetworkedActionManager> manager_;
};

}  // namespace brindlow
