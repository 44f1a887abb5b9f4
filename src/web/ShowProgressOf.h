// Shows background work on a progress indicator until it ends. Await these in a routine. The indicator may be none,
// and is closed however the routine ends.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/core/Ref.h"
#include "engine/core/Routine.h"
#include "shell/IProgressIndicator.h"

namespace brindlow {

class BackgroundLoad;
class ICacheableData;

// Work that was started. Its functions are called once a frame.
struct WorkInProgress {
  std::function<bool()> isComplete;
  std::function<float()> progress;  // 0 to 1; empty if it isn't known
  std::function<void()> cancel;     // empty: no cancel button
  bool opensPanel = true;           // else it shows only while the panel around the indicator is open
};

// False when the user cancelled: the wait then ends at once, though the work may take a while to stop.
engine::Task<bool> ShowProgressOf(WorkInProgress work, engine::Ref<IProgressIndicator> indicator, std::string message);
// A load that was started, with a cancel button.
engine::Task<bool> ShowProgressOf(std::shared_ptr<BackgroundLoad> load, engine::Ref<IProgressIndicator> indicator,
                                  std::string message);
// A record's download into the cache, which can't be cancelled. Ask the file cache afterwards whether it succeeded.
engine::Task<bool> ShowProgressOf(std::shared_ptr<ICacheableData> record, engine::Ref<IProgressIndicator> indicator,
                                  std::string message);

}  // namespace brindlow
