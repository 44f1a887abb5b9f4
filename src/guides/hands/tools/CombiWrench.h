#pragma once

#include "guides/hands/tools/Tool.h"

namespace brindlow {

// Turns a nut about its forward axis, is put back, and turns it again.
class CombiWrench : public Tool {
  RECORD(CombiWrench);

 public:
  static constexpr float ROTATE_TIME = 0.5f;  // seconds
  static constexpr float MOVE_SPEED = 0.3f;   // metres a second
  static constexpr float ROTATE_SPEED = 2;    // degrees a frame

 protected:
  Handling GetHandling() const override;
  engine::Routine ManageAnimation(ActivatorType type, engine::Pose place) override;

 private:
  engine::Routine Turn();
};

}  // namespace brindlow
