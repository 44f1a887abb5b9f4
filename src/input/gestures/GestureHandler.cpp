/*
 * Turns the reports of one controller's buttons and stick into events for tools and calls to the
 * gesture manager. The two ControllerValueChange overloads are the entry points. Trigger, grip,
 * touch and click reports pass through an Edge, which finds the changes, and ShouldRaise, which
 * decides whether listeners hear of them; stick values are stored and then announced. The primary
 * handler points and moves, while the other one serves the menu and turning. Both consult the
 * gesture manager for whether gestures are active and a menu is open.
 */
#include "input/gestures/GestureHandler.h"

#include "engine/data/Fields.h"
#include "engine/devices/Devices.h"
#include "engine/devices/Keyboard.h"
#include "engine/math/Math.h"
#include "input/controllers/KelvaneControllerHandler.h"
#include "input/gestures/GestureManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "input/pointer/SmoothPointerHandler.h"
#include "shell/ApplicationManager.h"

namespace brindlow {

using engine::Vec2;

COMPONENT(GestureHandler, FIELD(attachedControllerHandler_).Required(), FIELD(gestureManager_).Required(),
          FIELD(controllerIdleTransformLocation_))

namespace {

// A push of 0.13 has the square 0.0169 and is ignored; one of 0.14 has 0.0196 and counts.
constexpr float kDeadZone = 0.018f;  // squared length of pushes that are ignored
constexpr float kUpwards = 0.5f;     // cosine of 60°, within which a pushed stick counts as up or down
constexpr float kLeastPush = 0.1f;
constexpr float kDoubleGripDelay = 0.2f;  // seconds in which the other grip may follow

bool FullScreenWasAsked() {
  const engine::Keyboard& keyboard = engine::Keyboard::Get();
  constexpr auto kToggle = "Fullscreen Toggle", kAlt = "Fullscreen Toggle Alt", kEnter = "Fullscreen Toggle Enter";
  // Of the last two keys either may go down first, as long as the other is held by then.
  return keyboard.ButtonWentDown(kToggle) || (keyboard.IsButtonHeld(kEnter) && keyboard.ButtonWentDown(kAlt)) ||
         (keyboard.IsButtonHeld(kAlt) && keyboard.ButtonWentDown(kEnter));
}

}  // namespace

bool GestureHandler::Edge::Report(bool isDownNow) {
  // Read before the flags are overwritten. The reports down, down, up give isPressed for the
  // first, isHeld for the second and neither for the third, and return true, false, true.
  const bool wasDown = IsDown();
  isPressed = isDownNow && !wasDown;
  isHeld = isDownNow && wasDown;
  return isDownNow != wasDown;
}

// A press that raised its event also raises the release, even if input was switched off in between: a tool that holds
// something must let go of it.
bool GestureHandler::ShouldRaise(bool isPressed, bool isAllowed, bool& pressWasRaised) {
  // The exchange stands first so that it runs each time; behind isAllowed it would be skipped and
  // the flag would go stale. Say a press is raised and input is then switched off: the flag is
  // true, so the release returns true and clears it. A release is also raised when input is
  // allowed now, even if its press was not.
  return std::exchange(pressWasRaised, isPressed && isAllowed) || isAllowed;
}

bool GestureHandler::IsPrimary() const {
  return Priority() == ControllerPriority::Primary;
}

ControllerPriority GestureHandler::Priority() const {
  return attachedControllerHandler_->Priority();
}

bool GestureHandler::CanPerformTriggerPress() const {
  // The block outweighs the rest. Otherwise a ray over UI with the override lets the trigger work
  // even while gestures are off.
  if (blockTrigger_) return false;
  const GazeRayHandler* ray = attachedControllerHandler_->GazeRayHandler();
  return gestureManager_->IsActive() || (ray && ray->IsHoveredOverInactiveGestureUIOverride());
}

bool GestureHandler::HasTrackpad() const {
  const engine::Hand hand = HandOf(attachedControllerHandler_->Handedness());
  // Exists comes first, so that Get is not called without devices; the answer is then false.
  return engine::Devices::Exists() &&
         engine::Devices::Get().Current().Controller(hand).thumbInput == engine::ThumbInput::Trackpad;
}

void GestureHandler::ControllerValueChange(ControllerInputType type, bool isDown) {
  switch (type) {
    case ControllerInputType::Trigger:
      return ChangeTrigger(isDown);
    case ControllerInputType::Grip:
      return ChangeGrip(isDown);
    case ControllerInputType::ThumbstickTouch:
      return ChangeTouch(isDown);
    case ControllerInputType::ThumbstickPress:
      return ChangeClick(isDown);
    case ControllerInputType::MenuButton:
      return ChangeMenuButton(isDown);
    case ControllerInputType::RotateButton:
      return ChangeRotateButton(isDown);
    // Inputs without an on/off meaning here, such as Thumbstick, are ignored; the overload for
    // Vec2 takes that one.
    default:
      return;
  }
}

void GestureHandler::ChangeTrigger(bool isDown) {
  if (!trigger_.Report(isDown)) return;
  const SmoothPointerHandler* pointer = attachedControllerHandler_->SmoothPointerHandler();
  const bool canPress = CanPerformTriggerPress();
  const bool canPoint = canPress && pointer && pointer->PointerActive();
  // Three events depend on three different conditions, so each remembers its own press. If the
  // pointer turns inactive while the trigger is down, canPoint is false at the release, but
  // pointerTriggerWasRaised_ still sends it.
  if (ShouldRaise(isDown, canPress, triggerStateWasRaised_)) TriggerStateChanged(isDown);
  if (ShouldRaise(isDown, canPoint, pointerTriggerWasRaised_))
    gestureManager_->PointerTriggerStateHasChanged(isDown, Priority());

  // While gestures are off, the menu controller still selects, but its release raises no event.
  const bool raisesEvent = ShouldRaise(isDown, gestureManager_->IsActive(), trigger_.pressWasRaised);
  if (!raisesEvent && IsPrimary()) return;
  if (!isDown) {
    if (raisesEvent) TriggerReleased();
  } else if (!blockTrigger_ && !gestureManager_->OverlayMenuActive()) {
    // Subscribers to the press come before selection, so one pull of the trigger does not do both.
    if (TriggerPressedHasSubscriptions())
      TriggerPressed();
    else
      gestureManager_->ProcessSelectionEvent(Priority());
  }
}

void GestureHandler::ChangeGrip(bool isDown) {
  // ShouldRaise must run on changes alone, which the short circuit ensures. A repeated report of
  // down while gestures are off would store false, and the release of a raised press would be
  // lost.
  if (!grip_.Report(isDown) || !ShouldRaise(isDown, gestureManager_->IsActive(), grip_.pressWasRaised)) return;
  if (isDown)
    PressGrip();
  else
    ReleaseGrip();
}

void GestureHandler::PressGrip() {
  const bool menuIsOpen = gestureManager_->OverlayMenuActive();
  if (IsPrimary()) {
    // An open menu stops the primary grip before any event, whereas the other controller still
    // raises GripStateChanged.
    if (menuIsOpen) return;
    GripStateChanged(true);
    gestureManager_->PointerGripStateHasChanged(true, Priority());
    GripPressed();
    return;
  }
  GripStateChanged(true);
  // Without a listener for GripPressed the manager is not told of the press either.
  if (GripPressed.Count() == 0 || menuIsOpen) return;
  // The wait costs a single grip 0.2 seconds, so it is made just when somebody listens for the
  // double grip. The manager is told at once in both cases.
  if (DoubleGripPressed.Count() > 0)
    StartRoutine(DelayGrip());
  else
    GripPressed();
  gestureManager_->PointerGripStateHasChanged(true, Priority());
}

void GestureHandler::ReleaseGrip() {
  GripStateChanged(false);
  // The order differs by controller: listeners to the primary's GripReleased run after the manager
  // has been told, those of the other one before.
  if (IsPrimary()) {
    gestureManager_->PointerGripStateHasChanged(false, Priority());
    GripReleased();
  } else {
    GripReleased();
    gestureManager_->PointerGripStateHasChanged(false, Priority());
  }
}

engine::Routine GestureHandler::DelayGrip() {
  co_await engine::Seconds(kDoubleGripDelay);
  // Looked up after the wait, so that the other grip is judged by its state at that moment. If it
  // closes 0.15 seconds after this one and both are still down at 0.2, the grip counts as double;
  // otherwise it is a single one.
  const GestureHandler* other = IsPrimary() ? gestureManager_->SecondaryControllerGestureHandler()
                                            : gestureManager_->PrimaryControllerGestureHandler();
  if (grip_.isHeld && other && other->grip_.IsDown())
    DoubleGripPressed();
  else
    GripPressed();
}

void GestureHandler::ChangeTouch(bool isDown) {
  // The same order of tests as in ChangeGrip, for the same reason.
  if (!touch_.Report(isDown) || !ShouldRaise(isDown, gestureManager_->IsActive(), touch_.pressWasRaised)) return;
  if (isDown)
    TouchStarted();
  else
    TouchStopped();
}

void GestureHandler::ChangeClick(bool isDown) {
  // Kept in a variable because the Follow gesture is worked out again on repeated reports too,
  // with click_ already up to date.
  const bool hasChanged = click_.Report(isDown);
  // The click changes what a push means in this gesture, and a stick that is held still reports no new value.
  if (IsPrimary() && gestureManager_->CurrentGesture() == GestureAction::Follow)
    gestureManager_->DetermineGestureValues();
  if (!hasChanged) return;
  if (ShouldRaise(isDown, gestureManager_->IsActive(), click_.pressWasRaised)) {
    if (isDown)
      TouchPressed();
    else
      TouchReleased();
  }
  // Stands outside ShouldRaise so that a click can turn the view while gestures are off; the up
  // and down events test for active gestures themselves.
  if (isDown) DetermineTouchpadPress();
}

// A click on the menu controller's stick depends on the direction in which it is pushed: up and down raise their events
// if somebody listens, any other direction turns the view.
void GestureHandler::DetermineTouchpadPress() {
  // The primary controller's clicks are handled with its stick values. A listener for TouchPressed
  // takes over the whole click, so no direction is considered.
  if (IsPrimary() || TouchPressed.Count() > 0) return;
  // Scaled to length 1 so that y is the cosine of the angle to straight up: (0.3, 0.4) becomes
  // (0.6, 0.8), and 0.8 counts as up.
  const Vec2 direction{engine::Normalized(engine::Vec3(touchpadValue_, 0))};
  const bool isUp = TouchUpPressed.Count() > 0 && direction.y >= kUpwards;
  const bool isDown = TouchDownPressed.Count() > 0 && direction.y <= -kUpwards;
  if (!isUp && !isDown) {
    // Right, or exactly upright, turns through the primary handler's event and left through the
    // other's. A push upwards lands here too when nobody listens for it.
    GestureHandler* turning = direction.x >= 0 ? gestureManager_->PrimaryControllerGestureHandler()
                                               : gestureManager_->SecondaryControllerGestureHandler();
    if (turning) turning->RotatePressed();
    return;
  }
  if (gestureManager_->IsActive()) ClickUpOrDown();
}

void GestureHandler::ClickUpOrDown() {
  // Tests the stored value and not the direction: a push of 0.05 straight up passes the angle test
  // but raises nothing here. The primary controller comes without an angle test, so (0.9, 0.2)
  // counts as up for it.
  if (touchpadValue_.y > kLeastPush)
    TouchUpPressed();
  else if (touchpadValue_.y < -kLeastPush)
    TouchDownPressed();
}

void GestureHandler::ControllerValueChange(ControllerInputType type, Vec2 value) {
  if (type != ControllerInputType::Thumbstick) return;
  if (!IsPrimary()) {
    // Stored without a dead zone, unlike the primary value, and even while a menu is open, so that
    // a later click knows the direction.
    touchpadValue_ = value;
    if (!gestureManager_->OverlayMenuActive()) TouchValueHasChanged();
    return;
  }
  touchpadValue_ = glm::dot(value, value) < kDeadZone ? Vec2(0) : value;
  if (gestureManager_->OverlayMenuActive() || ApplicationManager::Instance().IsInPanoramic())
    return gestureManager_->ZeroMovementInput();
  // Runs after the new value is stored and before listeners hear of it, so they find the gesture
  // values already worked out.
  gestureManager_->DetermineGestureValues();
  TouchValueHasChanged();
  // isPressed lasts from the report that starts a click to the next click report, so a stick value
  // that arrives in between raises the event.
  if (click_.isPressed) ClickUpOrDown();
}

void GestureHandler::ChangeMenuButton(bool isDown) {
  if (isDown == menuButtonPressed_) return;
  // Stored before the test below, so a press that is ignored in the panoramic view is not raised
  // later while the button stays down.
  menuButtonPressed_ = isDown;
  if (!isDown || (!IsPrimary() && ApplicationManager::Instance().IsInPanoramic())) return;
  MenuHasBeenPressed();
}

void GestureHandler::ChangeRotateButton(bool isDown) {
  if (isDown == rotateButtonPressed_) return;
  rotateButtonPressed_ = isDown;
  // DetermineTouchpadPress raises the same event, so listeners cannot tell a button from a click
  // of the stick.
  if (isDown) RotatePressed();
}

// Only the primary handler looks for the full-screen keys: a second request would undo the first.
void GestureHandler::OnUpdate() {
  if (!IsPrimary()) return;
  // Repeated each frame, because a stick that was pushed before the menu opened and is held still
  // would send no value to stop the movement.
  if (gestureManager_->OverlayMenuActive() || ApplicationManager::Instance().IsInPanoramic())
    gestureManager_->ZeroMovementInput();
  if (FullScreenWasAsked()) ApplicationManager::Instance().ToggleFullscreenMode();
}

}  // namespace brindlow
