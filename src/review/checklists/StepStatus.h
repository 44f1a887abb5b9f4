/*
 * Gives a checklist step its status values, whose order the step panel relies on when it casts
 * toggle positions 0 to 3 to them.
 */
#pragma once

#include "engine/data/Record.h"

namespace brindlow {

enum class StepStatus { Red, Orange, Green, Undefined };
ENUM_NAMES(StepStatus, Red, Orange, Green, Undefined)

}  // namespace brindlow
