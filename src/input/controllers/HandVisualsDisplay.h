#pragma once

#include "engine/data/Record.h"

namespace brindlow {

// What a hand shows. With a tool the tool shows itself.
enum class HandVisualsDisplay { Unknown, Controller, Hand, Tool };
ENUM_NAMES(HandVisualsDisplay, Unknown, Controller, Hand, Tool)

}  // namespace brindlow
