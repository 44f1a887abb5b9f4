#pragma once

#include <string>

#include "engine/data/DateTime.h"
#include "engine/data/Guid.h"

namespace brindlow {

// The name and id under which the open layout is stored on the platform, and when it was last saved.
struct LayoutSaveInfo {
  std::string ExperienceName;
  engine::Guid ExperienceID;
  engine::DateTime LastModificationTime;  // of the last save, else of the opening
  bool HasBeenSaved = false;

  std::string GetInfoString() const;  // for the log
};

}  // namespace brindlow
