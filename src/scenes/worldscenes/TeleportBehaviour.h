#pragma once

#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

class ITeleportController;

// In a world scene: where the user may teleport to.
class AbstractTeleport : public engine::Component {
 public:
  virtual void SetTeleportController(ITeleportController* controller) = 0;
};

class TeleportBehaviour : public AbstractTeleport {
  RECORD(TeleportBehaviour);

 public:
  using Objects = std::vector<engine::Ref<engine::SceneObject>>;
  const Objects& TeleportAreas() const { return teleportAreas_; }
  void SetTeleportController(ITeleportController* controller) override;  // hands it the areas and points

 private:
  Objects teleportPoints_, teleportAreas_;
};

}  // namespace brindlow
