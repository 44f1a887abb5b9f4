#pragma once

#include "guides/hands/tools/Tool.h"

namespace brindlow {

// Wipes to and fro across its forward axis.
class Cloth : public Tool {
  RECORD(Cloth);

 public:
  static constexpr float CLOTH_ANIMATION_TIME = 3;        // seconds
  static constexpr float CLOTH_ANIMATION_RADIUS = 0.02f;  // metres
  static constexpr float MOVE_SPEED = 0.2f;               // metres a second
  static constexpr float ROTATE_SPEED = 5;                // degrees a frame

 protected:
  Handling GetHandling() const override;
  engine::Routine ManageAnimation(ActivatorType type, engine::Pose place) override;
};

}  // namespace brindlow
