#pragma once

#include "layout/editing/grab/Grab.h"
#include "manipulation/GripHold.h"

namespace brindlow {

// The grab of the grip: what is held moves and turns rigidly with the hand. It also pulls parts out of a scenery.
class SecondaryGrab : public Grab {
 public:
  SecondaryGrab(GrabBehaviour& hand, ComponentInstance& candidate) : Grab(hand, candidate) {}

  void Update() override { hold_.Follow(); }

 private:
  bool TurnsWithBothHands() const override { return true; }
  void PlaceHolder(const engine::Bounds& around) override;
  void OnCarrying() override;

  GripHold hold_;
};

}  // namespace brindlow
