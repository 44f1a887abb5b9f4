#pragma once

#include <memory>

#include "engine/core/Routine.h"

namespace brindlow {

class ServerCacheHandler;
class WebClientManager;

enum class ConnectionState { Valid, StartingUp, Failed };  // ConnectionValidationManager::Error tells why it failed

// Checks the client's connection, for 30 s of game time at most; AbortValidateOstrel ends it earlier. Looks for the
// answer every `secondsBetweenLooks`, or in every frame if that is 0. A platform that is still starting up is asked
// once more after `retryDelay` seconds if it may be.
engine::Task<ConnectionState> CheckConnection(std::shared_ptr<WebClientManager> client, double secondsBetweenLooks,
                                              bool mayRetry, double retryDelay);

// Fetches the platform's preferences, with its cache in use from then on. When that fails, or offline, the kept ones
// hold.
engine::Task<> RefreshPreferences();

// Goes on with what this computer has kept of a platform.
engine::Task<> WorkOffline(std::shared_ptr<ServerCacheHandler> cache);

}  // namespace brindlow
