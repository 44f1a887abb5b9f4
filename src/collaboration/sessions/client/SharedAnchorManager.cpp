/*
 * Gives out the stored anchor name only if it parses as a non-empty GUID, and otherwise NO_ANCHOR.
 */
#include "collaboration/sessions/client/SharedAnchorManager.h"

#include "engine/data/Fields.h"
#include "engine/data/Guid.h"

namespace brindlow {

COMPONENT(SharedAnchorManager, FIELD(anchorName_))

std::string SharedAnchorManager::AnchorId() const {
  return engine::Guid::Parse(anchorName_).value_or(engine::Guid()).IsEmpty() ? NO_ANCHOR : anchorName_;
}

}  // namespace brindlow
