#pragma once

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"

namespace brindlow {

class HandAnimator;

// Closes the hand's model with the trigger or grip.
class HandModelBehaviour : public engine::Component {
  RECORD(HandModelBehaviour);

 public:
  enum class HandPoseState { Unknown, Open, Point, Grab };

  HandPoseState CurrentHandPoseState() const { return currentHandPoseState_; }
  void TriggerStateChanged(bool isDown);
  void GripStateChanged(bool isDown);
  HandPoseState DetermineHandPoseState() const;
  void SetHandPoseState(HandPoseState state);

  // No caller yet.
  void SetAnimationState(int state);  // 0 points, 1 is open, 2 grabs; only where layouts show hands

 protected:
  void OnEnable() override;

 private:
  engine::Ref<HandAnimator> handAnimator_;
  HandPoseState currentHandPoseState_ = HandPoseState::Unknown;
  bool gripDown_ = false;
  bool triggerDown_ = false;
};

}  // namespace brindlow
