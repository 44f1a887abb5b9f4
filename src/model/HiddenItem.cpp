/*
 * Registers HiddenItem without fields; its test is in the header.
 */
#include "model/HiddenItem.h"

#include "engine/data/Fields.h"

namespace brindlow {

COMPONENT(HiddenItem)

}  // namespace brindlow
