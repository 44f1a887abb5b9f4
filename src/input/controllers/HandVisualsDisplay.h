#pragma once

#include "engine/data/Record.h"

namespace brindlow {

// What is shown in place of a hand. Tool: neither controller nor hand, because the tool has a model of its own.
enum class HandVisualsDisplay { Unknown, Controller, Hand, Tool };
ENUM_NAMES(HandVisualsDisplay, Unknown, Controller, Hand, Tool)

}  // namespace brindlow
