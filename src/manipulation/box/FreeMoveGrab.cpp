#include "manipulation/box/FreeMoveGrab.h"

#include "engine/core/Clock.h"
#include "engine/math/Math.h"
#include "manipulation/SnapToIncrement.h"

namespace brindlow {

using engine::Quat;
using engine::Vec3;

namespace {

constexpr float kSurfaceUnsnapDistance = 0.5f;
constexpr float kQuarterTurnsPerSecond = 4;
constexpr float kDeadZone = 0.1f;

// The axis of the rotation, or its opposite, that is nearest to the direction.
Vec3 NearestAxis(Quat rotation, Vec3 direction) {
  Vec3 nearest = rotation * engine::kUp;
  for (const Vec3 axis : {rotation * engine::kRight, rotation * engine::kForward})
    if (std::abs(glm::dot(axis, direction)) > std::abs(glm::dot(nearest, direction))) nearest = axis;
  return glm::dot(nearest, direction) > 0 ? nearest : -nearest;
}

}  // namespace

FreeMoveGrab::FreeMoveGrab(GrabbedBox box, Vec3 grabPoint, Setup setup)
    : BoxGrab(std::move(box), grabPoint),
      setup_(std::move(setup)),
      start_(box_.root->Position()),
      isOnSurface_(setup_.drop && setup_.drop->IsOnSurface(Box())) {}

void FreeMoveGrab::Drag(Vec3, Vec3 to) {
  if (turn_) AdvanceQuarterTurn(engine::Clock::Step() * kQuarterTurnsPerSecond);
  const Vec3 travel = to - initialGrabPoint_;
  if (travel.y > kSurfaceUnsnapDistance * setup_.viewScale) isOnSurface_ = false;

  Vec3 position = start_ + travel;
  if (isOnSurface_ || !setup_.isSceneryPart) position = SnapToIncrement(position, box_.increment);
  if (isOnSurface_) position.y = start_.y;
  box_.root->SetPosition(position);
  if (!isOnSurface_ && setup_.drop) SearchSurface();
}

void FreeMoveGrab::SearchSurface() {
  surface_ = setup_.drop->FindSurface(Box());
  if (surface_)
    DropToSurface::ShowIndicator(*setup_.floorIndicator, Box(), *surface_);
  else
    setup_.floorIndicator->SetActive(false);
}

void FreeMoveGrab::BeginQuarterTurn(engine::Vec2 stick, Quat pointerRotation, float& degrees) {
  if (turn_ || !box_.frame) return;
  const bool isSideways = std::abs(stick.x) >= std::abs(stick.y);
  if (std::abs(std::abs(stick.x) - std::abs(stick.y)) > kDeadZone)
    degrees = std::copysign(90.0f, isSideways ? -stick.x : stick.y);
  const Vec3 axis = NearestAxis(box_.frame->Rotation(), pointerRotation * (isSideways ? engine::kUp : engine::kRight));
  const Quat turn = engine::AngleAxis(degrees, axis);
  if (box_.Allows(turn)) turn_ = QuarterTurn{box_.root->Rotation(), turn * box_.root->Rotation()};
}

void FreeMoveGrab::AdvanceQuarterTurn(float progress) {
  const Vec3 before = box_.root->Position();
  box_.TurnAboutCentre(turn_->Advance(progress) * glm::inverse(box_.root->Rotation()));
  start_ += box_.root->Position() - before;  // the root need not lie at the centre
  if (turn_->IsComplete()) turn_.reset();
}

void FreeMoveGrab::StandOnSurface() {
  if (const Quat turn = DropToSurface::TurnOnto(Box(), *surface_); box_.Allows(turn)) box_.TurnAboutCentre(turn);
  box_.root->SetPosition(box_.root->Position() + DropToSurface::CentreOn(Box(), *surface_) - box_.Centre());
}

void FreeMoveGrab::End() {
  if (turn_ && box_.frame) AdvanceQuarterTurn(1);
  if (surface_ && box_.frame) StandOnSurface();
  if (setup_.floorIndicator) setup_.floorIndicator->SetActive(false);
}

}  // namespace brindlow
