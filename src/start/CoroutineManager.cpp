/*
 * Registers the component, which has no fields to fill in.
 */
#include "start/CoroutineManager.h"

#include "engine/data/Fields.h"

namespace brindlow {

COMPONENT(CoroutineManager)

}  // namespace brindlow
