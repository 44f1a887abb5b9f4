/*
 * Carries an object along the ray by way of a box around it. The holder sits at the centre of that
 * box, and the hand's tracking point supplies the movement: only its shift since the grab counts,
 * not where it is. The thumbstick moves the tracking point or starts a turn, and CarriedBox turns
 * both into the holder's pose.
 */
#include "guides/hands/GuideTriggerGrab.h"

#include "engine/math/Math.h"
#include "guides/hands/GuidesGrabBehaviour.h"
#include "guides/model/GuidesManager.h"
#include "layout/editing/grab/ThumbstickCarry.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "manipulation/MoveSteps.h"
#include "manipulation/Pointer.h"
#include "ui/controllers/ControllerOverlayManager.h"
#include "ui/controllers/ControllerOverlayViewModel.h"

namespace brindlow {

GuideTriggerGrab::GuideTriggerGrab(GuidesGrabBehaviour& hand, ComponentInstance& instance) : GuideGrab(hand, instance) {
  ComponentInstance* const held[] = {&instance};
  // Measured before Carry, while the object still has its colliders and its own parent.
  const DropToSurface::Box box = CarriedBox::Around(held);
  holder_->SetPose(box.centre, instance.Owner().Rotation());
  holder_->SetParent(&BaseComponentManager::Instance->Owner());
  trackingStart_ = Pointer::Ray()->Position();
  hand.TrackingPoint()->SetPosition(trackingStart_);
  Carry();
  // Without a landing mark for the operator, and with step 0 when moves are not in increments.
  carried_.emplace(
      CarriedBox::Setup{.root = holder_,
                        .box = box,
                        .surfaces = hand.FloorLayers(),
                        .landingMark = GuidesManager::Instance->IsAuthorMode() ? hand.FloorIndicator() : nullptr,
                        .step = hand.IncrementalMove ? MoveSteps::Current() : 0});
  TakeThumbstick();
}

void GuideTriggerGrab::TakeThumbstick() {
  scope_.StopWalking();
  // The turn starts on the press itself; Update only handles pushing and moving.
  scope_.TakeOver(*Pointer::Hand(), &GestureHandler::TouchPressed, [this] { BeginQuarterTurn(); });
  scope_.ShowHint(ControllerHandedness::Right, ControllerTooltipType::DirectionalInput,
                  hand_.RotatePushPullTooltipMessage());
  if (ControllerOverlayViewModel* overlay = ControllerOverlayManager::PointerController()) {
    scope_.ShowOverlay(*overlay, "ComponentGrab");
    overlay->SetTouchpadState(true);
    overlay->SetGripState(false);
  }
}

void GuideTriggerGrab::Update() {
  // Comes first so that a push counts in this frame. A tracking point gone from (0, 1, 0) to (0,
  // 1, 2) moves the box by (0, 0, 2).
  PushOrPull();
  carried_->MoveTo(hand_.TrackingPoint()->Position() - trackingStart_);
}

// Also ends the drawn ray at the grabbed point.
void GuideTriggerGrab::PushOrPull() {
  ThumbstickCarry::PushOrPull(*Pointer::Hand(), *Pointer::Ray(), *hand_.TrackingPoint(), hand_.PushSensitivity());
}

void GuideTriggerGrab::BeginQuarterTurn() {
  const float degrees = ThumbstickCarry::QuarterTurn(*Pointer::Hand());
  // An angle of 0 means that the press asked for no turn. The object may also have been destroyed
  // since the grab began.
  if (degrees != 0 && instance_) carried_->BeginQuarterTurn(engine::AngleAxis(degrees, instance_->ModelUp()));
}

void GuideTriggerGrab::OnReleased() {
  // Release calls this after SetDown, which still needs the box, and before it destroys the
  // holder, which is the root of the box.
  carried_.reset();
  if (GazeRayHandler* ray = Pointer::Ray()) ray->SetPointerLength(0);
}

}  // namespace brindlow
