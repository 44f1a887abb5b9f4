#pragma once

#include <string>

#include "engine/core/Routine.h"
#include "engine/data/DateTime.h"

namespace brindlow {

enum class NewerCopyAnswer { Overwrite, SaveAsNew, GoBack };

// Asks what to do when somebody has saved a newer copy than the one that was opened and is about to be saved in its
// place. To go back is a save that didn't happen, and so is a question that was replaced by another one.
engine::Task<NewerCopyAnswer> AskAboutNewerCopy(std::string name, engine::DateTime saved, bool canSaveAsNew);

}  // namespace brindlow
