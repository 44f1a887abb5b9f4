#pragma once

#include <optional>

#include "layout/editing/grab/Grab.h"
#include "manipulation/DropToSurface.h"
#include "manipulation/QuarterTurn.h"

namespace brindlow {

// The grab of the trigger: what is held follows the end of the ray and stays upright. It slides on its floor until it
// is lifted clearly, and lands on the floor that the indicator shows. With the laser, the thumbstick pushes and pulls
// it, and a click to one side gives a quarter turn.
class PrimaryGrab : public Grab {
 public:
  // Metres at full scale.
  static constexpr float smallPositionOffset = 0.001f;
  static constexpr float surfaceCheckTolerance = 0.005f;
  static constexpr float surfaceUnsnapDistance = 0.5f;
  static constexpr float rotateSpeed = 4;  // quarter turns a second

  PrimaryGrab(GrabBehaviour& hand, ComponentInstance& candidate) : Grab(hand, candidate) {}

  void Update() override;
  bool UsesThumbstick() const override { return isByLaser_; }

 private:
  bool TurnsWithBothHands() const override { return false; }
  void OnTaken() override;
  void PlaceHolder(const engine::Bounds& around) override;
  void OnCarrying() override;
  void SetDown() override;
  void OnReleased() override;

  void PushOrPull();
  void BeginQuarterTurn();
  void AdvanceQuarterTurn(float progress);
  void SnapHeight();
  void SearchLanding();
  void ShowLanding(std::optional<DropToSurface::Surface> landing);
  DropToSurface::Box Box() const;
  engine::Vec3 LowerCentre() const;
  std::optional<DropToSurface::Surface> CastDown(engine::Vec3 origin, float length) const;

  bool isByLaser_ = false;
  float viewScale_ = 1;
  float increment_ = 0;  // in the world; 0: it moves freely
  engine::Vec3 size_{0}, startPosition_{0}, trackStart_{0};
  std::optional<float> heightOnFloor_;  // of the holder, until it is lifted off
  std::optional<QuarterTurn> turn_;
  std::optional<DropToSurface::Surface> landing_;
};

}  // namespace brindlow
