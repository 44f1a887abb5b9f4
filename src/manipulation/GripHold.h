#pragma once

#include "engine/core/SceneObject.h"

namespace brindlow {

// What a hand grips moves and turns rigidly with it, as soon as the hand has really moved. A click moves nothing.
class GripHold {
 public:
  void Take(engine::SceneObject& held, engine::SceneObject& hand);
  void Follow();  // each frame
  void Begin();   // the hand has moved already
  bool IsFollowing() const { return held_ && hand_ && held_->Parent() == hand_; }

 private:
  static constexpr float kLeastTurn = 5;  // degrees

  engine::Ref<engine::SceneObject> held_, hand_;
  engine::Pose handAtStart_, heldInHand_;
};

}  // namespace brindlow
