#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

// Logs when its object is switched on or off.
// In no scene yet.
class DebugState : public engine::Component {
  RECORD(DebugState);

 protected:
  void OnEnable() override;
  void OnDisable() override;
};

}  // namespace brindlow
