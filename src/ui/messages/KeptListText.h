#pragma once

#include <optional>
#include <string>

#include "engine/data/DateTime.h"
#include "shell/DisplayText.h"

namespace brindlow {

// Ends the message about a refresh that failed: from when the list is that stays on show. Empty if there is none.
inline std::string KeptListText(const std::optional<engine::DateTime>& listedAt) {
  return listedAt ? "\n\nYou see the list of " + DateTimeExtensions::ToDateTimeText(*listedAt) + "." : "";
}

}  // namespace brindlow
