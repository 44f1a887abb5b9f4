#pragma once

#include "engine/core/Routine.h"
#include "shell/UnsavedWork.h"

namespace brindlow {

// Saves the session as soon as `save` has stored a comment or checklist on the way out: it is found again only through
// its session. The presenter's program saves that when it hears of a comment, but may never hear of this one.
engine::Task<SaveOutcome> SaveWithSession(engine::Task<SaveOutcome> save);

}  // namespace brindlow
