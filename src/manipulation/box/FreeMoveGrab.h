#pragma once

#include <optional>

#include "manipulation/box/BoxGrab.h"
#include "manipulation/DropToSurface.h"
#include "manipulation/QuarterTurn.h"

namespace brindlow {

// Moves the box with the pointer. A box on a surface slides along it until it is lifted clearly. A box that is released
// just above a surface is set down on it. The increment applies to world coordinates.
class FreeMoveGrab : public BoxGrab {
 public:
  struct Setup {
    engine::Vec3 size{1};                             // of the box, in the world
    std::optional<DropToSurface> drop;                // none: the box stays where it is released
    engine::Ref<engine::SceneObject> floorIndicator;  // needed with `drop`
    float viewScale = 1;
    bool isSceneryPart = false;  // snaps only while it is on a surface
  };

  FreeMoveGrab(GrabbedBox box, engine::Vec3 grabPoint, Setup setup);
  void End() override;

  // A click of the thumbstick turns the box by `degrees` about its axis that is nearest to the pointer's up or right
  // axis. A click to one side sets `degrees`; a click that is not clearly to one side repeats the last value.
  void BeginQuarterTurn(engine::Vec2 thumbstick, engine::Quat pointerRotation, float& degrees);

 private:
  void Drag(engine::Vec3 from, engine::Vec3 to) override;
  void AdvanceQuarterTurn(float progress);
  void SearchSurface();
  void StandOnSurface();
  DropToSurface::Box Box() const { return {box_.Centre(), box_.frame->Rotation(), setup_.size}; }

  Setup setup_;
  engine::Vec3 start_;  // of the root
  bool isOnSurface_;
  std::optional<DropToSurface::Surface> surface_;
  std::optional<QuarterTurn> turn_;  // of the root
};

}  // namespace brindlow
