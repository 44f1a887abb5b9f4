#pragma once

#include <memory>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "layout/editing/ILayoutTool.h"

namespace engine {
class Material;
}

namespace brindlow {

// The tool of InteractionMode::SceneryPosition. Each press of the trigger slides the layout's first scenery along the
// floor until its middle lies ahead of the user; its box shows while the trigger is held. The move is neither
// recorded for undo, nor shared, nor saved.
class PositionBehaviour : public engine::Component, public ILayoutTool {
  RECORD(PositionBehaviour);

 public:
  void StartPositioning();
  void StopPositioning();

  void EnterMode() override { StartPositioning(); }
  void LeaveMode() override { StopPositioning(); }

 protected:
  void OnStart() override;

 private:
  void BeginPositioning();
  void EndPositioning();

  std::shared_ptr<engine::Material> boxMaterial_;
  engine::Ref<ComponentInstance> boxed_;
};

}  // namespace brindlow
