// When the presenter's role may change hands, and what people read until then.
#pragma once

#include <functional>
#include <string>

#include "engine/core/Routine.h"
#include "engine/data/Guid.h"

namespace brindlow {

class NetworkClientMain;

// Everything that others have done is here, or there is no model yet, or none that could be loaded.
bool HasCaughtUp(const NetworkClientMain& client);
// What the others may well have in front of them could not be loaded here.
bool HasFailedToLoad(const NetworkClientMain& client);
void RepeatLoad(const NetworkClientMain& client);
// The session's version of the layout can't be had here before its presenter saves.
bool IsWaitingForSave();
// Asks who has the role, but not that version, and ends with a yes or when nobody else is there. Without one they may
// still pass the role on.
engine::Task<> AskToGiveUpLayout();
bool IsShared(const NetworkClientMain& client, engine::Guid modelId, engine::Guid experienceId);
// And nothing of this user's own is still on its way to them.
bool HasFinishedOwnWork(const NetworkClientMain& client);

// Shows the message meanwhile, also in place of what a progress on show says.
engine::Task<> AwaitTelling(std::function<bool()> isDone, std::string message);

}  // namespace brindlow
