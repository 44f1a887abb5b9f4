#pragma once

#include <optional>

#include "manipulation/box/BoxGrab.h"
#include "manipulation/DropToSurface.h"

namespace brindlow {

// Carries the box with the pointer. A box that stands on a surface slides along until it is lifted well clear; one
// that is let go just above a surface is stood on it. The increment snaps world coordinates.
class FreeMoveGrab : public BoxGrab {
 public:
  struct Setup {
    engine::Vec3 size{1};                             // of the box, in the world
    std::optional<DropToSurface> drop;                // none: it stays where it is let go
    engine::Ref<engine::SceneObject> floorIndicator;  // needed with `drop`
    float viewScale = 1;
    bool isSceneryPart = false;  // snaps only while it is on a surface
  };

  FreeMoveGrab(GrabbedBox box, engine::Vec3 grabPoint, Setup setup);
  void End() override;

  // A click of the thumbstick turns the box by `degrees` about its axis that is nearest to the pointer's up or right
  // axis. A click to one side sets `degrees` anew; one that is not clearly to a side repeats it.
  void BeginQuarterTurn(engine::Vec2 thumbstick, engine::Quat pointerRotation, float& degrees);

 private:
  struct QuarterTurn {
    engine::Quat from, to;  // of the root
    float progress = 0;
  };

  void Drag(engine::Vec3 from, engine::Vec3 to) override;
  void AdvanceQuarterTurn(float progress);
  void SearchSurface();
  void StandOnSurface();
  DropToSurface::Box Box() const { return {box_.Centre(), box_.frame->Rotation(), setup_.size}; }

  Setup setup_;
  engine::Vec3 start_;  // of the root
  bool isOnSurface_;
  std::optional<DropToSurface::Surface> surface_;
  std::optional<QuarterTurn> turn_;
};

}  // namespace brindlow
