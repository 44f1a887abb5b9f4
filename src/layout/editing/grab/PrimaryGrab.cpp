/*
 * Moves the held box by the distance its tracking point has gone since carrying began. With the
 * laser, the thumbstick first shifts that point along the ray, and a sideways click turns the box.
 * There is no carried_ while both hands hold, and turning and setting down do nothing without it.
 */
#include "layout/editing/grab/PrimaryGrab.h"

#include "engine/math/Math.h"
#include "input/controllers/KelvaneControllerHandler.h"
#include "input/pointer/GazeRayHandler.h"
#include "input/pointer/SmoothPointerHandler.h"
#include "layout/editing/grab/GrabBehaviour.h"
#include "layout/editing/grab/GrabManager.h"
#include "layout/editing/grab/ThumbstickCarry.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "manipulation/MoveSteps.h"
#include "ui/controllers/ControllerOverlayViewModel.h"

namespace brindlow {

void PrimaryGrab::OnTaken() {
  const GazeRayHandler& ray = *hand_.GazeRayHandler();
  isByLaser_ = ray.CurrentFocusedSourceType() == GazeRayHandler::Source::LaserSourced;
  // The point starts at the end of the ray, wherever an earlier grab left it.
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
  // Without a Single() component there is no one rotation to take over, so the holder stays
  // unturned.
  holder_->SetPose(around.Centre(), Single() ? Single()->Owner().Rotation() : engine::kNoRotation);
  holder_->SetParent(&BaseComponentManager::Instance->Owner());
}

void PrimaryGrab::OnCarrying() {
  // MoveTo gets offsets from here: from (1, 0, 2) to (1, 0, 5) is a move of (0, 0, 3).
  trackStart_ = hand_.TrackingPoint()->Position();
  carried_.emplace(CarriedBox::Setup{.root = holder_,
                                     .box = CarriedBox::Around(Components()),
                                     .surfaces = hand_.FloorLayers(),
                                     .landingMark = GrabManager::Instance->FloorIndicator(),
                                     .step = MoveSteps::Current(),
                                     .hasMoved = Recorder().HasMoved()});
}

void PrimaryGrab::Update() {
  // A box from before the second hand joined would keep an outdated start, so it is dropped until
  // OnCarrying() builds a new one.
  if (IsShared() || !carried_) return carried_.reset();
  // Before MoveTo, so that a push takes effect in the same frame.
  if (isByLaser_) PushOrPull();
  carried_->MoveTo(hand_.TrackingPoint()->Position() - trackStart_);
}

void PrimaryGrab::PushOrPull() {
  ThumbstickCarry::PushOrPull(hand_.Gestures(), *hand_.GazeRayHandler(), *hand_.TrackingPoint(),
                              hand_.PushSensitivity() * BaseComponentManager::Instance->WorldScale());
  hand_.Controller()->SmoothPointerHandler()->SetRayEndPosition(hand_.TrackingPoint()->Position());
}

void PrimaryGrab::BeginQuarterTurn() {
  const float degrees = ThumbstickCarry::QuarterTurn(hand_.Gestures());
  // Zero means that the click was not sideways.
  if (degrees == 0 || !carried_ || !holder_) return;
  carried_->BeginQuarterTurn(engine::AngleAxis(degrees, Single() ? Single()->ModelUp() : holder_->Up()));
}

void PrimaryGrab::SetDown() {
  if (carried_) carried_->SetDown();
}

void PrimaryGrab::OnReleased() {
  carried_.reset();
  if (GazeRayHandler* ray = hand_.GazeRayHandler()) ray->SetPointerLength(0);
}

}  // namespace brindlow
