#pragma once

#include "engine/core/Routine.h"

namespace brindlow {

enum class ConnectionState { Valid, StartingUp, Failed };  // ConnectionValidationManager::Error tells why it failed

// Checks the connection of the current web client, for 30 s of game time at most. Looks for the answer at once
// in every frame, or only after each `secondsBetweenLooks`.
engine::Task<ConnectionState> CheckConnection(double secondsBetweenLooks = 0);

// The list arrives, or its defaults stay.
engine::Task<> RefreshPreferences();

}  // namespace brindlow
