#pragma once

#include "guides/hands/tools/Tool.h"

namespace brindlow {

// The flat and the Phillips screwdriver, which differ only in type and model. It turns as the activator asks.
class Screwdriver : public Tool {
  RECORD(Screwdriver);

 public:
  static constexpr float ROTATE_TIME = 1;    // seconds
  static constexpr float MOVE_SPEED = 0.2f;  // metres a second
  static constexpr float ROTATE_SPEED = 3;   // degrees a frame

 protected:
  Handling GetHandling() const override;
  engine::Routine ManageAnimation(ActivatorType type, engine::Pose place) override;
};

}  // namespace brindlow
