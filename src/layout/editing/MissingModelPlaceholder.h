#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

// Marks the shape that stands in for a model that another user added and this one can't load.
class MissingModelPlaceholder : public engine::Component {
  RECORD(MissingModelPlaceholder);
};

}  // namespace brindlow
