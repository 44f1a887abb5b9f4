#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

// Keeps its object at the user's head, whichever rig that belongs to. Carries the user's own minimap element.
class HeadFollower : public engine::Component {
  RECORD(HeadFollower);

 public:
  static constexpr int kOrder = -410;  // before the minimap places its icons

 protected:
  void OnUpdate() override;
};

}  // namespace brindlow
