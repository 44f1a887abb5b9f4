#pragma once

#include <optional>

#include "guides/hands/GuideGrab.h"
#include "manipulation/CarriedBox.h"

namespace brindlow {

// A grab with the trigger: the object keeps its place on the ray (see CarriedBox), and the thumbstick pushes, pulls and
// turns it. Only an author's object is set down on the surface below it.
class GuideTriggerGrab : public GuideGrab {
 public:
  static constexpr float ROTATE_SPEED = CarriedBox::rotateSpeed;
  static constexpr float SURFACE_CHECK_TOLERANCE = DropToSurface::surfaceCheckTolerance;
  static constexpr float SMALL_POSITION_OFFSET = DropToSurface::smallPositionOffset;
  static constexpr float SURFACE_UNSNAP_DISTANCE = CarriedBox::surfaceUnsnapDistance;

  GuideTriggerGrab(GuidesGrabBehaviour& hand, ComponentInstance& instance);
  void Update() override;

 private:
  void SetDown() override { carried_->SetDown(); }
  void OnReleased() override;

  void TakeThumbstick();
  void PushOrPull();
  void BeginQuarterTurn();

  engine::Vec3 trackingStart_{0};
  std::optional<CarriedBox> carried_;
};

}  // namespace brindlow
