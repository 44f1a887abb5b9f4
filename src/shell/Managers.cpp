/*
 * Holds the one map that the header's templates share, created on first use.
 */
#include "shell/Managers.h"

namespace brindlow {

std::unordered_map<std::type_index, std::shared_ptr<void>>& Managers::Entries() {
  static std::unordered_map<std::type_index, std::shared_ptr<void>> entries;
  return entries;
}

}  // namespace brindlow
