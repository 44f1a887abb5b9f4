#pragma once

#include "engine/core/Routine.h"

namespace brindlow {

enum class ConnectionState { Valid, StartingUp, Failed };  // ConnectionValidationManager::Error tells why it failed

// Checks the connection of the current web client, for 30 s of game time at most. Looks for the answer every
// `secondsBetweenLooks`, or in every frame if that is 0. A platform that is still starting up is asked once more after
// `retryDelay` seconds if it may be; a failure is returned 5 s later.
engine::Task<ConnectionState> CheckConnection(double secondsBetweenLooks, bool mayRetry, double retryDelay);

// Fetches the platform's preferences. When that fails, the defaults stay.
engine::Task<> RefreshPreferences();

}  // namespace brindlow
