#pragma once

#include <optional>

#include "layout/editing/grab/Grab.h"
#include "manipulation/CarriedBox.h"

namespace brindlow {

// The grab of the trigger: what is held follows the end of the ray and stays upright (see CarriedBox). With the laser,
// the thumbstick pushes and pulls it, and a click to one side gives a quarter turn.
class PrimaryGrab : public Grab {
 public:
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

  bool isByLaser_ = false;
  engine::Vec3 trackStart_{0};
  std::optional<CarriedBox> carried_;  // none while both hands hold it
};

}  // namespace brindlow
