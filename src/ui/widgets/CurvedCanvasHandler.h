#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

// Selects curved canvases while it is enabled, and flat ones when it is disabled.
// In no scene yet.
class CurvedCanvasHandler : public engine::Component {
  RECORD(CurvedCanvasHandler);

 protected:
  void OnEnable() override;
  void OnDisable() override;
};

}  // namespace brindlow
