#pragma once

#include "engine/core/ComponentClass.h"
#include "protocol/NetworkedActionType.h"

namespace brindlow {

// The component that handles a channel on the client; none for a number that names no channel.
const engine::ComponentClass* ChannelControllerOf(NetworkedActionType channel);

}  // namespace brindlow
