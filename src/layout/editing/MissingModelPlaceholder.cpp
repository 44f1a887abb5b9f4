/*
 * Makes the marker known to the engine, with no fields.
 */
#include "layout/editing/MissingModelPlaceholder.h"

#include "engine/data/Fields.h"

namespace brindlow {

COMPONENT(MissingModelPlaceholder)

}  // namespace brindlow
