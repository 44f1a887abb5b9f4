#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

// Turns its object about its up axis, 10 degrees a second.
// In no scene yet.
class Rotate : public engine::Component {
  RECORD(Rotate);

 protected:
  void OnUpdate() override;
};

}  // namespace brindlow
