/*
 * Registers the component with its two events as its fields.
 */
#include "ui/widgets/PressEvents.h"

#include "engine/data/Fields.h"

namespace brindlow {

COMPONENT(PressEvents, FIELD(Pressed), FIELD(Released))

}  // namespace brindlow
