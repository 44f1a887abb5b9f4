#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

// Activates its object's children when teleport mode starts, and deactivates them when it stops.
// In no scene yet.
class TeleportControlBehaviour : public engine::Component {
  RECORD(TeleportControlBehaviour);

 protected:
  void OnStart() override;
  void OnDestroy() override;

 private:
  void OnTeleportModeChange(bool isActive);

  engine::Ref<engine::SceneObject> steamVRTeleporting_;  // optional: switched along with the children
};

}  // namespace brindlow
