#pragma once

#include <optional>

#include "guides/hands/GuideGrab.h"
#include "manipulation/DropToSurface.h"
#include "manipulation/QuarterTurn.h"

namespace brindlow {

// A grab with the trigger: the object keeps its place on the ray. The thumbstick pushes, pulls and turns it. An object
// that stands on a level surface slides along it, and an author's object is set down on the surface below it.
class GuideTriggerGrab : public GuideGrab {
 public:
  static constexpr float ROTATE_SPEED = 4;                  // quarter turns a second
  static constexpr float SURFACE_CHECK_TOLERANCE = 0.005f;  // this and the next: metres at full scale
  static constexpr float SMALL_POSITION_OFFSET = 0.001f;
  static constexpr float SURFACE_UNSNAP_DISTANCE = 0.5f;

  GuideTriggerGrab(GuidesGrabBehaviour& hand, ComponentInstance& instance);
  void Update() override;

 private:
  void SetDown() override;
  void OnReleased() override;

  void TakeThumbstick();
  void FindStartingSurface();
  void PushOrPull();
  void BeginQuarterTurn();
  void AdvanceQuarterTurn(float progress);
  void SnapHeight();
  void SearchDropPoint();
  std::optional<DropToSurface::Surface> CastDown(engine::Vec3 origin, float length) const;

  float viewScale_, increment_;
  engine::Vec3 size_{0}, startPosition_{0}, trackingStart_{0};
  std::optional<float> heightOnSurface_;  // of the holder, while it slides
  std::optional<QuarterTurn> turn_;
  std::optional<DropToSurface::Surface> dropPoint_;
};

}  // namespace brindlow
