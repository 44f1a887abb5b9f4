#pragma once

#include "manipulation/box/BoxGrab.h"
#include "manipulation/CarriedBox.h"

namespace brindlow {

// Carries the box with the pointer.
class FreeMoveGrab : public BoxGrab {
 public:
  struct Setup {
    engine::Vec3 size{1};                          // of the box, in the world
    std::optional<engine::LayerMask> surfaces;     // none: the box ignores floors
    engine::Ref<engine::SceneObject> landingMark;  // needed with `surfaces`
    bool isSceneryPart = false;                    // keeps to the steps only while it is on a floor
  };

  FreeMoveGrab(const GrabbedBox& box, engine::Vec3 grabPoint, const Setup& setup);
  void End() override { carried_.SetDown(); }

  // A click of the thumbstick turns the box by `degrees` about its axis that is nearest to the pointer's up or right
  // axis. A click to one side sets `degrees`; a click that is not clearly to one side repeats the last value.
  void BeginQuarterTurn(engine::Vec2 thumbstick, engine::Quat pointerRotation, float& degrees);

 private:
  void Drag(engine::Vec3, engine::Vec3 to) override { carried_.MoveTo(to - initialGrabPoint_); }

  CarriedBox carried_;
};

}  // namespace brindlow
