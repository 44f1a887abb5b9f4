#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

// Keeps a grid of cells aligned with the world's axes, however its model turns.
class QuadTreeStabilizer : public engine::Component {
  RECORD(QuadTreeStabilizer);

 protected:
  void OnUpdate() override;
};

}  // namespace brindlow
