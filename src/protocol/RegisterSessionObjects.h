#pragma once

#include "engine/net/NetworkManager.h"

namespace brindlow {

// Tells the manager which objects a session has. Server and client call it before they start.
void RegisterSessionObjects(engine::NetworkManager& manager);

}  // namespace brindlow
