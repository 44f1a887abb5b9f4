/*
 * Makes the text tip a required field, because both pointer handlers dereference it directly.
 */
#include "ui/tooltips/InvokeTipBehaviour.h"

#include "engine/data/Fields.h"

namespace brindlow {

COMPONENT(InvokeTipBehaviour, FIELD(textTip_).Required())

}  // namespace brindlow
