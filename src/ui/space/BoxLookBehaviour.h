#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

// Turns its object towards the user in quarter turns, looking twice a second.
// In no scene yet.
class BoxLookBehaviour : public engine::Component {
  RECORD(BoxLookBehaviour);

 protected:
  void OnUpdate() override;

 private:
  double checkTime_ = 0;
  float yaw_ = 180;  // as last set
};

}  // namespace brindlow
