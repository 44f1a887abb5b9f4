#pragma once

#include <functional>
#include <optional>
#include <span>

#include "manipulation/DropToSurface.h"
#include "manipulation/MoveStart.h"
#include "manipulation/QuarterTurn.h"

namespace brindlow {

class ComponentInstance;

// What a hand carries at the end of its ray, from the press to the release. The manipulation box, the grab of a layout
// and the hand of a guide all use it, so that things behave alike in each.
//
// A click moves nothing. A thing that stands on a level floor slides along it until it is lifted clearly. In the air it
// moves freely, and is set down upright when it is released just above a surface. With steps it keeps to the layout's
// grid instead, its underside a whole number of steps above the floor.
class CarriedBox {
 public:
  static constexpr float surfaceUnsnapDistance = 0.5f;  // metres at full scale
  static constexpr float rotateSpeed = 4;               // quarter turns a second

  struct Setup {
    engine::Ref<engine::SceneObject> root;         // is moved, with all that is carried below it
    DropToSurface::Box box;                        // around that
    std::optional<engine::LayerMask> surfaces;     // none: it ignores floors
    engine::Ref<engine::SceneObject> landingMark;  // shows where it will be set down; none: it isn't set down
    float step = 0;                                // in the world; 0: it moves freely
    bool hasStepsInAir = true;
    bool hasMoved = false;                          // earlier in the same grab: it follows the hand at once
    std::function<bool(engine::Quat turn)> allows;  // none: every turn
  };

  explicit CarriedBox(Setup setup);
  ~CarriedBox() { ShowLanding({}); }
  CarriedBox(const CarriedBox&) = delete;

  void MoveTo(engine::Vec3 travel);  // each frame: how far the held point is from where it was taken
  void BeginQuarterTurn(engine::Quat turn);
  void SetDown();

  // In its own axes if there is one, else along the world's.
  static DropToSurface::Box Around(std::span<ComponentInstance* const> components);

 private:
  DropToSurface::Box Box() const;
  float Step() const { return floorLevel_ || setup_.hasStepsInAir ? setup_.step : 0; }
  void Place();
  float Underside() const;  // the height at which it belongs
  void AdvanceTurn(float progress);
  void Turn(engine::Quat turn);
  void ShowLanding(std::optional<DropToSurface::Surface> landing);

  Setup setup_;
  float viewScale_;
  engine::Pose boxInRoot_;
  engine::Vec3 start_, travel_{0};  // of the root
  MoveStart moveStart_;
  std::optional<DropToSurface> surfaces_;
  std::optional<float> floorLevel_;  // while it slides
  std::optional<QuarterTurn> turn_;  // of the root
  std::optional<DropToSurface::Surface> landing_;
};

}  // namespace brindlow
