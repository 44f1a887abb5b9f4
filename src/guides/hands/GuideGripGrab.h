#pragma once

#include "guides/hands/GuideGrab.h"

namespace brindlow {

// With the grip: the thing follows the controller's whole pose, within its transform constraints.
class GuideGripGrab : public GuideGrab {
 public:
  GuideGripGrab(GuidesGrabBehaviour& hand, ComponentInstance& instance);
  void Update() override;

 private:
  void SetDown() override { Update(); }
  void OnReleased() override;

  engine::Pose inHand_;  // under the holder, where it would be without constraints
  bool isInScenery_;
};

}  // namespace brindlow
