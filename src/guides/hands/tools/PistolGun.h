#pragma once

#include "guides/hands/tools/Tool.h"

namespace brindlow {

// A power wrench, pressed onto a bolt once. Its barrel points to its left.
class PistolGun : public Tool {
  RECORD(PistolGun);

 public:
  static constexpr float MOVE_SPEED = 0.3f;  // metres a second
  static constexpr float ROTATE_SPEED = 2;   // degrees a frame

 protected:
  Handling GetHandling() const override;
  engine::Routine ManageAnimation(ActivatorType type, engine::Pose place) override;
  void OnReturned() override { ResetMaterialTransparency(); }

 private:
  engine::Routine Slide(engine::Vec3 from, engine::Vec3 to);
};

}  // namespace brindlow
