#pragma once

#include "collaboration/sessions/avatars/EasedPose.h"
#include "collaboration/sessions/client/PoseThrottle.h"
#include "engine/data/Record.h"
#include "protocol/PointerNetworkBehaviour.h"

namespace brindlow {

// The companion of one of a user's two laser pointers, on a child of its network object. The presenter's own send the
// pose of a controller's ray; all others draw the laser at the pose that arrives.
class PointerBehaviour : public engine::Component, public IPointerBehaviour {
  RECORD(PointerBehaviour);

 public:
  using LaserVisualState = PointerNetworkBehaviour::LaserVisualState;

  void SetTransform(engine::Vec3 position, engine::Vec3 rotation, float length) override;
  void SetLaserVisualState(LaserVisualState state);  // for everybody, when the pointer is this user's
  void ShowLaser(bool isShown);                      // the same; a full beam or two stubs, by the site's preference
  bool IsOwnSecondPointer() const;
  static bool GrabsWithBothHands();  // this user, so that the second laser shows too

 protected:
  void OnWake() override;
  void OnStart() override;
  void OnUpdate() override;

 private:
  void OnLaserVisualStateChanged(LaserVisualState previous, LaserVisualState current);
  void Send();
  void Follow();

  engine::Ref<engine::SceneObject> visuals_, pointer_, cursor_, pointerStart_, pointerEnd_;

  engine::Ref<PointerNetworkBehaviour> pointerNetworkBehaviour_;  // on the object that is moved
  PoseThrottle throttle_;
  EasedPose pose_;
  float length_ = 0;
};

}  // namespace brindlow
