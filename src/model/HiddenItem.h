#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

// Marks a renderer whose part the user has hidden, for tools that switch renderers for reasons of their own.
class HiddenItem : public engine::Component {
  RECORD(HiddenItem);
};

}  // namespace brindlow
