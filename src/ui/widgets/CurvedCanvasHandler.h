#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

// While it is on, bent canvases are in use.
class CurvedCanvasHandler : public engine::Component {
  RECORD(CurvedCanvasHandler);

 protected:
  void OnEnable() override;
  void OnDisable() override;
};

}  // namespace brindlow
