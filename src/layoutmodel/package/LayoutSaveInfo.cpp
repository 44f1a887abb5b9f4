/*
 * Puts the name, id, time and saved flag on a single line of text.
 */
#include "layoutmodel/package/LayoutSaveInfo.h"

#include "shell/TrueOrFalse.h"

#include <fmt/format.h>

namespace brindlow {

std::string LayoutSaveInfo::GetInfoString() const {
  return fmt::format("ExpName = {}, ExpID = {}, LastModTime = {}, HasBeenSaved = {}", ExperienceName,
                     ExperienceID.ToText(), LastModificationTime.ToText(), TrueOrFalse(HasBeenSaved));
}

}  // namespace brindlow
