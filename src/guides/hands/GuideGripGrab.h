#pragma once

#include "guides/hands/GuideGrab.h"
#include "manipulation/GripHold.h"

namespace brindlow {

// A grab with the grip: the object follows the controller's position and rotation, within its transform constraints.
class GuideGripGrab : public GuideGrab {
 public:
  GuideGripGrab(GuidesGrabBehaviour& hand, ComponentInstance& instance);
  void Update() override;

 private:
  void SetDown() override { Update(); }
  void OnReleased() override;

  GripHold hold_;
  engine::Pose inHand_;  // relative to the holder, before constraints are applied
  bool isInScenery_;
};

}  // namespace brindlow
