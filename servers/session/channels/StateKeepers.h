#pragma once

#include "engine/core/ComponentClass.h"
#include "protocol/NetworkedActionType.h"

namespace brindlow::server {

// The class that keeps a channel's state for late joiners: a BaseNetworkedBehaviour that folds the relayed actions
// (Perform…Action) into records, writes them in GetState, and forgets them in ClearState when a model is loaded. Even
// an empty state is sent, because the client's features queue their work until the state has been replayed.
const engine::ComponentClass* StateKeeperOf(NetworkedActionType channel);

}  // namespace brindlow::server
