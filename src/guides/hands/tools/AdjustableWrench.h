#pragma once

#include "guides/hands/tools/Tool.h"

namespace brindlow {

// Turns a nut once, slowly, about the tool's forward axis.
class AdjustableWrench : public Tool {
  RECORD(AdjustableWrench);

 public:
  static constexpr float MOVE_SPEED = 0.3f;  // metres a second
  static constexpr float ROTATE_SPEED = 2;   // degrees a frame

 protected:
  Handling GetHandling() const override;
  engine::Routine ManageAnimation(ActivatorType type, engine::Pose place) override;

 private:
  engine::Ref<engine::SceneObject> rotateAroundPoint_;
};

}  // namespace brindlow
