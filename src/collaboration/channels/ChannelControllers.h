#pragma once

#include "engine/core/ComponentClass.h"
#include "protocol/NetworkedActionType.h"

namespace brindlow {

// The class that serves a channel in the application; none for a number that is no channel.
const engine::ComponentClass* ChannelControllerOf(NetworkedActionType channel);

}  // namespace brindlow
