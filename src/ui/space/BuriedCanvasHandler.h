#pragma once

#include <vector>

#include "engine/core/Layers.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class Canvas;
}

namespace brindlow {

// Menus open at arm's length, which may be inside a machine or a wall. While something stands between the eyes and
// one of them, they are drawn over the scene. Not always, since they then cover the user's hands and rays, too.
class BuriedCanvasHandler : public engine::Component {
  RECORD(BuriedCanvasHandler);

 protected:
  void OnLateUpdate() override;

 private:
  bool IsBuried(const engine::SceneObject& root) const;
  void Lift(const engine::SceneObject& root);
  void PutBack();

  std::vector<engine::Ref<engine::SceneObject>> watched_;
  std::vector<engine::Ref<engine::SceneObject>> followers_;  // lifted with them, or these would cover them
  engine::LayerMask obstacleLayers_;
  std::vector<engine::Ref<engine::Canvas>> lifted_;
  double checkTime_ = 0;
};

}  // namespace brindlow
