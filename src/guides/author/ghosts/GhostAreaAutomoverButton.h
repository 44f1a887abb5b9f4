#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "guides/objects/GhostType.h"

namespace brindlow {

// Chooses the tool that moves a part to the ghost area's target ghost.
class GhostAreaAutomoverButton : public engine::Component {
  RECORD(GhostAreaAutomoverButton);

 public:
  void SetGhostAsAutomover(GhostType automoverType);

 protected:
  void OnWake() override;

 private:
  GhostType automoverType_ = GhostType::Normal;
};

}  // namespace brindlow
