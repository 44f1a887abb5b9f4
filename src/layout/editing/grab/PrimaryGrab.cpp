#include "layout/editing/grab/PrimaryGrab.h"

#include "engine/core/Clock.h"
#include "engine/math/Math.h"
#include "input/controllers/KelvaneControllerHandler.h"
#include "input/pointer/GazeRayHandler.h"
#include "input/pointer/SmoothPointerHandler.h"
#include "layout/editing/grab/GrabBehaviour.h"
#include "layout/editing/grab/GrabManager.h"
#include "layout/editing/grab/ThumbstickCarry.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/LayoutState.h"
#include "manipulation/SnapToIncrement.h"
#include "ui/controllers/ControllerOverlayViewModel.h"

namespace brindlow {

using engine::kUp;
using engine::Vec3;

namespace {

constexpr float kDeepestFloor = 100;

}  // namespace

void PrimaryGrab::OnTaken() {
  const GazeRayHandler& ray = *hand_.GazeRayHandler();
  isByLaser_ = ray.CurrentFocusedSourceType() == GazeRayHandler::Source::LaserSourced;
  viewScale_ = BaseComponentManager::Instance->WorldScale();
  increment_ = std::max(LayoutState::Instance().MoveIncrement, 0.0f) * viewScale_;
  hand_.TrackingPoint()->SetPosition(ray.Position());
  if (!isByLaser_) return;

  scope_.TakeOver(hand_.Gestures(), &GestureHandler::TouchPressed, [this] { BeginQuarterTurn(); });
  scope_.ShowHint(hand_.Handedness(), ControllerTooltipType::DirectionalInput, hand_.RotatePushPullTooltipMessage());
  if (ControllerOverlayViewModel* overlay = hand_.OverlayVM()) {
    scope_.ShowOverlay(*overlay, "ComponentGrab");
    overlay->SetTouchpadState(true);
  }
}

void PrimaryGrab::PlaceHolder(const engine::Bounds& around) {
  size_ = around.Size();
  holder_->SetPose(around.Centre(), Single() ? Single()->Owner().Rotation() : engine::kNoRotation);
  holder_->SetParent(&BaseComponentManager::Instance->Owner());
}

void PrimaryGrab::OnCarrying() {
  startPosition_ = holder_->Position();
  trackStart_ = hand_.TrackingPoint()->Position();
  turn_.reset();
  heightOnFloor_.reset();
  const float tolerance = surfaceCheckTolerance * viewScale_;
  const Vec3 lowerCentre = LowerCentre();
  const auto floor = CastDown(lowerCentre + kUp * tolerance, 2 * tolerance);
  if (floor && engine::AreEqual(floor->up, kUp)) heightOnFloor_ = startPosition_.y - (lowerCentre.y - floor->point.y);
}

// Carrying --------------------------------------------------------------------------------------------

void PrimaryGrab::Update() {
  if (IsShared() || !holder_) return ShowLanding({});
  if (isByLaser_) PushOrPull();
  if (turn_) AdvanceQuarterTurn(engine::Clock::Step() * rotateSpeed);

  const Vec3 travel = hand_.TrackingPoint()->Position() - trackStart_;
  if (travel.y > surfaceUnsnapDistance * viewScale_) heightOnFloor_.reset();
  const Vec3 free = startPosition_ + travel;
  holder_->SetPosition(
      {SnapToIncrement(free.x, increment_), heightOnFloor_.value_or(free.y), SnapToIncrement(free.z, increment_)});
  if (heightOnFloor_) return;
  increment_ > 0 ? SnapHeight() : SearchLanding();
}

void PrimaryGrab::PushOrPull() {
  ThumbstickCarry::PushOrPull(hand_.Gestures(), *hand_.GazeRayHandler(), *hand_.TrackingPoint(),
                              hand_.PushSensitivity() * viewScale_);
  hand_.Controller()->SmoothPointerHandler()->SetRayEndPosition(hand_.TrackingPoint()->Position());
}

void PrimaryGrab::BeginQuarterTurn() {
  const float degrees = ThumbstickCarry::QuarterTurn(hand_.Gestures());
  if (degrees == 0 || turn_ || !holder_ || IsShared()) return;
  const Vec3 axis = Single() ? Single()->ModelUp() : holder_->Up();
  turn_ = {holder_->Rotation(), engine::AngleAxis(degrees, axis) * holder_->Rotation()};
}

void PrimaryGrab::AdvanceQuarterTurn(float progress) {
  holder_->SetRotation(turn_->Advance(progress));
  if (turn_->IsComplete()) turn_.reset();
}

// The floor -------------------------------------------------------------------------------------------

DropToSurface::Box PrimaryGrab::Box() const {
  if (const ComponentInstance* single = Single(); single && single->BoundingBox())
    return DropToSurface::Box::Of(*single->BoundingBox());
  return {holder_->Position(), holder_->Rotation(), size_};
}

// The middle of the box's lowest face, raised by the margin that boxes leave around their models.
Vec3 PrimaryGrab::LowerCentre() const {
  const DropToSurface::Box box = Box();
  Vec3 lowest = box.centre;
  for (const Vec3 axis : {engine::kRight, kUp, engine::kForward})
    for (const float side : {0.5f, -0.5f})
      if (const Vec3 face = box.centre + box.rotation * (axis * box.size * side); face.y < lowest.y) lowest = face;
  return lowest + kUp * (smallPositionOffset * viewScale_);
}

std::optional<DropToSurface::Surface> PrimaryGrab::CastDown(Vec3 origin, float length) const {
  return DropToSurface(hand_.FloorLayers(), holder_, viewScale_).CastDown(origin, length, 0);
}

// Puts the holder at a whole number of increments above the floor.
void PrimaryGrab::SnapHeight() {
  const Vec3 lowerCentre = LowerCentre();
  const auto floor = CastDown(lowerCentre, kDeepestFloor);
  const float height = lowerCentre.y - (floor ? floor->point.y : BaseComponentManager::Instance->FloorLevel());
  holder_->SetPosition(holder_->Position() + kUp * (SnapToIncrement(height, increment_) - height));
}

void PrimaryGrab::SearchLanding() {
  const float depth = std::clamp(glm::length(size_) / viewScale_ * DropToSurface::SnapPercent,
                                 DropToSurface::MinSnapDistance, DropToSurface::MaxSnapDistance);
  ShowLanding(CastDown(LowerCentre(), depth * viewScale_));
}

void PrimaryGrab::ShowLanding(std::optional<DropToSurface::Surface> landing) {
  const bool wasShown = std::exchange(landing_, landing).has_value();
  engine::SceneObject* indicator = GrabManager::Instance ? GrabManager::Instance->FloorIndicator() : nullptr;
  if (indicator && landing_)
    DropToSurface::ShowIndicator(*indicator, Box(), *landing_);
  else if (indicator && wasShown)
    indicator->SetActive(false);
}

void PrimaryGrab::SetDown() {
  if (turn_) AdvanceQuarterTurn(1);
  if (!landing_) return;
  holder_->SetRotation(DropToSurface::TurnOnto(Box(), *landing_) * holder_->Rotation());
  holder_->SetPosition(holder_->Position() + landing_->point - LowerCentre());
}

void PrimaryGrab::OnReleased() {
  ShowLanding({});
  if (GazeRayHandler* ray = hand_.GazeRayHandler()) ray->SetPointerLength(0);
}

}  // namespace brindlow
