#include "guides/hands/GuideTriggerGrab.h"

#include "engine/core/Clock.h"
#include "engine/math/Math.h"
#include "guides/hands/GuidesGrabBehaviour.h"
#include "guides/model/GuidesManager.h"
#include "layout/editing/grab/ThumbstickCarry.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/LayoutState.h"
#include "manipulation/Pointer.h"
#include "manipulation/SnapToIncrement.h"
#include "ui/controllers/ControllerOverlayManager.h"
#include "ui/controllers/ControllerOverlayViewModel.h"

namespace brindlow {

using engine::kUp;
using engine::Vec3;

namespace {

constexpr float kDeepestFloor = 100;

}  // namespace

GuideTriggerGrab::GuideTriggerGrab(GuidesGrabBehaviour& hand, ComponentInstance& instance)
    : GuideGrab(hand, instance),
      viewScale_(BaseComponentManager::Instance->WorldScale()),
      increment_(hand.IncrementalMove ? LayoutState::Instance().MoveIncrement : 0) {
  size_ = instance.GetWorldBounds();
  startPosition_ = instance.WorldCentre();
  holder_->SetPose(startPosition_, instance.Owner().Rotation());
  holder_->SetParent(&BaseComponentManager::Instance->Owner());
  trackingStart_ = Pointer::Ray()->Position();
  hand.TrackingPoint()->SetPosition(trackingStart_);
  Carry();
  if (increment_ <= 0) FindStartingSurface();
  TakeThumbstick();
}

void GuideTriggerGrab::TakeThumbstick() {
  scope_.StopWalking();
  scope_.TakeOver(*Pointer::Hand(), &GestureHandler::TouchPressed, [this] { BeginQuarterTurn(); });
  scope_.ShowHint(ControllerHandedness::Right, ControllerTooltipType::DirectionalInput,
                  hand_.RotatePushPullTooltipMessage());
  if (ControllerOverlayViewModel* overlay = ControllerOverlayManager::PointerController()) {
    scope_.ShowOverlay(*overlay, "ComponentGrab");
    overlay->SetTouchpadState(true);
    overlay->SetGripState(false);
  }
}

// The ray starts a little above the underside, which may lie just below the surface.
void GuideTriggerGrab::FindStartingSurface() {
  const float tolerance = SURFACE_CHECK_TOLERANCE * viewScale_;
  const Vec3 lowerCentre = instance_->GetLowerCentre();
  const auto surface = CastDown(lowerCentre + kUp * tolerance, 3 * tolerance);
  if (surface && engine::AreEqual(surface->up, kUp))
    heightOnSurface_ = startPosition_.y - (lowerCentre.y - surface->point.y) + SMALL_POSITION_OFFSET * viewScale_;
}

// Carrying --------------------------------------------------------------------------------------------

void GuideTriggerGrab::Update() {
  PushOrPull();
  if (turn_) AdvanceQuarterTurn(engine::Clock::Step() * ROTATE_SPEED);

  const Vec3 travel = hand_.TrackingPoint()->Position() - trackingStart_;
  if (travel.y > SURFACE_UNSNAP_DISTANCE * viewScale_) heightOnSurface_.reset();
  const Vec3 free = startPosition_ + travel;
  holder_->SetPosition(
      {SnapToIncrement(free.x, increment_), heightOnSurface_.value_or(free.y), SnapToIncrement(free.z, increment_)});
  if (increment_ > 0)
    SnapHeight();
  else if (!heightOnSurface_ && GuidesManager::Instance->IsAuthorMode())
    SearchDropPoint();
}

// Also ends the drawn ray at the grabbed point.
void GuideTriggerGrab::PushOrPull() {
  ThumbstickCarry::PushOrPull(*Pointer::Hand(), *Pointer::Ray(), *hand_.TrackingPoint(), hand_.PushSensitivity());
}

void GuideTriggerGrab::BeginQuarterTurn() {
  const float degrees = ThumbstickCarry::QuarterTurn(*Pointer::Hand());
  if (degrees == 0 || turn_ || !instance_ || !holder_) return;
  const engine::Quat from = holder_->Rotation();
  turn_ = {from, engine::AngleAxis(degrees, instance_->ModelUp()) * from};
}

void GuideTriggerGrab::AdvanceQuarterTurn(float progress) {
  holder_->SetRotation(turn_->Advance(progress));
  if (turn_->IsComplete()) turn_.reset();
}

// The surface below -----------------------------------------------------------------------------------

std::optional<DropToSurface::Surface> GuideTriggerGrab::CastDown(Vec3 origin, float length) const {
  return DropToSurface(hand_.FloorLayers(), holder_, viewScale_).CastDown(origin, length, 0);
}

// A whole number of steps above the floor.
void GuideTriggerGrab::SnapHeight() {
  const Vec3 lowerCentre = instance_->GetLowerCentre();
  const auto floor = CastDown(lowerCentre, kDeepestFloor);
  const float height = lowerCentre.y - SURFACE_CHECK_TOLERANCE * viewScale_ - (floor ? floor->point.y : 0);
  holder_->SetPosition(holder_->Position() + kUp * (SnapToIncrement(height, increment_) - height));
}

void GuideTriggerGrab::SearchDropPoint() {
  const float diagonal = glm::length(size_);
  const float reach =
      std::clamp(diagonal * DropToSurface::SnapPercent, DropToSurface::MinSnapDistance, DropToSurface::MaxSnapDistance);
  dropPoint_ = CastDown(instance_->GetLowerCentre(), reach * viewScale_);
  engine::SceneObject& indicator = *hand_.FloorIndicator();
  indicator.SetActive(dropPoint_.has_value());
  if (!dropPoint_) return;
  indicator.SetLocalScale({diagonal, 1, diagonal});
  indicator.SetPose(dropPoint_->point + kUp * (SMALL_POSITION_OFFSET * viewScale_),
                    engine::FromTo(kUp, dropPoint_->up));
}

void GuideTriggerGrab::SetDown() {
  if (turn_) AdvanceQuarterTurn(1);
  if (!dropPoint_) return;
  const DropToSurface::Box box{holder_->Position(), holder_->Rotation(), size_};
  holder_->SetRotation(DropToSurface::TurnOnto(box, *dropPoint_) * holder_->Rotation());
  holder_->SetPosition(holder_->Position() + dropPoint_->point - instance_->GetLowerCentre());
}

void GuideTriggerGrab::OnReleased() {
  if (engine::SceneObject* indicator = hand_.FloorIndicator()) indicator->SetActive(false);
  if (GazeRayHandler* ray = Pointer::Ray()) ray->SetPointerLength(0);
}

}  // namespace brindlow
