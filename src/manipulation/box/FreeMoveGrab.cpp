/*
 * Binds a grabbed box to the pointer: construction hands its pose, size, step and constraint test
 * to `carried_`, which does the moving, while thumbstick clicks are translated here into quarter
 * turns.
 */
#include "manipulation/box/FreeMoveGrab.h"

#include "engine/math/Math.h"

namespace brindlow {

using engine::Quat;
using engine::Vec3;

namespace {

constexpr float kDeadZone = 0.1f;

// The axis of the rotation, or its opposite, that is nearest to the direction.
Vec3 NearestAxis(Quat rotation, Vec3 direction) {
  Vec3 nearest = rotation * engine::kUp;
  for (const Vec3 axis : {rotation * engine::kRight, rotation * engine::kForward})
    if (std::abs(glm::dot(axis, direction)) > std::abs(glm::dot(nearest, direction))) nearest = axis;
  // Pointed to the same side as `direction`, so that one sign of `degrees` turns the box the same
  // way however it lies.
  return glm::dot(nearest, direction) > 0 ? nearest : -nearest;
}

}  // namespace

FreeMoveGrab::FreeMoveGrab(const GrabbedBox& box, Vec3 grabPoint, const Setup& setup)
    : BoxGrab(box, grabPoint),
      carried_({.root = box.root,
                .box = {box.Centre(), box.frame->Rotation(), setup.size},
                .surfaces = setup.surfaces,
                .landingMark = setup.landingMark,
                .step = box.increment,
                .hasStepsInAir = !setup.isSceneryPart,
                .allows = [box](Quat turn) { return box.Allows(turn); }}) {}

void FreeMoveGrab::BeginQuarterTurn(engine::Vec2 stick, Quat pointerRotation, float& degrees) {
  if (!box_.frame) return;
  const bool isSideways = std::abs(stick.x) >= std::abs(stick.y);
  // A stick at (0.8, 0.1) gives -90; at (0.5, 0.45) the difference is only 0.05, so `degrees`
  // stays as it was, though the axis is still chosen anew.
  if (std::abs(std::abs(stick.x) - std::abs(stick.y)) > kDeadZone)
    degrees = std::copysign(90.0f, isSideways ? -stick.x : stick.y);
  const Vec3 axis = NearestAxis(box_.frame->Rotation(), pointerRotation * (isSideways ? engine::kUp : engine::kRight));
  moveStart_.Begin();
  carried_.BeginQuarterTurn(engine::AngleAxis(degrees, axis));
}

}  // namespace brindlow
