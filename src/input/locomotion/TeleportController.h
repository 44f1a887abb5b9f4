#pragma once

#include <memory>
#include <vector>

#include "engine/data/Record.h"
#include "input/locomotion/ITeleportController.h"

namespace engine {
class Material;
}

namespace brindlow {

// Shows a scene's teleport areas, and the models' walkable area, only while teleport mode is on.
class TeleportController : public engine::Component, public ITeleportController {
  RECORD(TeleportController);

 public:
  static constexpr int kOrder = -300;  // before the scenery that hands over its areas
  static inline engine::Ref<TeleportController> Instance;

  void SetTeleportAreas(Objects areas) override;    // in addition to earlier ones; each needs a collider
  void SetTeleportPoints(Objects points) override;  // deactivates them: only areas are offered
  void Clear() { teleportObjects_.clear(); }        // forgets the areas and leaves them as they are

 protected:
  void OnWake() override;
  void OnDestroy() override;

 private:
  void OnTeleportModeChange(bool isActive);

  std::shared_ptr<engine::Material> teleportAreaMaterial_;
  std::vector<engine::Ref<engine::SceneObject>> teleportObjects_;
};

}  // namespace brindlow
