#pragma once

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "engine/devices/XrDevice.h"

namespace brindlow {

class HoldPoint;
class KelvaneControllerHandler;

// On what a hand holds: the hand's own object points where the ray goes, but a controller and what hangs on it are
// where the palm is. Devices tell the two apart, except for those that have no controllers to hold.
class GripFollower : public engine::Component {
  RECORD(GripFollower);

 public:
  static engine::Vec3 Palm(engine::Hand hand);  // seen from the hand's own object

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void Follow();

  engine::Ref<KelvaneControllerHandler> controllerHandler_;
  engine::Ref<HoldPoint> holdPoint_;
};

// In a right-handed shape: the middle of the palm that holds it, with the fingers' tube along z, towards the thumb.
class HoldPoint : public engine::Component {
  RECORD(HoldPoint);
};

}  // namespace brindlow
