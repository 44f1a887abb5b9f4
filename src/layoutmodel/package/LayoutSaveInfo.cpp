#include "layoutmodel/package/LayoutSaveInfo.h"

#include <fmt/format.h>

namespace brindlow {

std::string LayoutSaveInfo::GetInfoString() const {
  return fmt::format("ExpName = {}, ExpID = {}, LastModTime = {}, HasBeenSaved = {}", ExperienceName,
                     ExperienceID.ToText(), LastModificationTime.ToText(), HasBeenSaved ? "True" : "False");
}

}  // namespace brindlow
