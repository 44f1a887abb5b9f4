#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "shell/PointerInterfaces.h"

namespace brindlow {

// Switches its object off when the user selects it.
// In no scene yet.
class HideOnTapBehaviour : public engine::Component, public ISelectionHandler {
  RECORD(HideOnTapBehaviour);
  void OnSelect(IGazeRay* ray) override;
};

}  // namespace brindlow
