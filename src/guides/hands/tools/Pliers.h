#pragma once

#include "guides/hands/tools/Tool.h"

namespace engine {
class Animator;
}

namespace brindlow {

// Open, grip and pull. Their jaws point up.
class Pliers : public Tool {
  RECORD(Pliers);

 public:
  static constexpr float MOVE_SPEED = 0.1f;  // metres a second
  static constexpr float ROTATE_SPEED = 1;   // degrees a frame

 protected:
  Handling GetHandling() const override;
  engine::Routine ManageAnimation(ActivatorType type, engine::Pose place) override;
  void OnReturned() override;

 private:
  engine::Ref<engine::Animator> animator_;
};

}  // namespace brindlow
