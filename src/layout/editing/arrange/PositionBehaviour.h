#pragma once

#include <memory>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "layout/editing/ILayoutTool.h"

namespace engine {
class Material;
}

namespace brindlow {

// The tool of InteractionMode::SceneryPosition. Each press of the trigger takes the user to where the middle of the
// layout's first scenery lies ahead of them; its box shows while the trigger is held. The scenery stays: what stands
// in it must not come apart from it, here, for others or in a save.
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
