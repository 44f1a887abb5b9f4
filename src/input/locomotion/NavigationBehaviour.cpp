/*
 * Moves the user's rig from the primary thumbstick, and turns it in steps, under one current mode.
 * OnStart hooks handlers to the gesture events; they store stick, click and grip state, and while
 * navigation is active OnUpdate turns that state into walking, flying, rotating or aiming the
 * teleport arc. A change of mode stops navigation in the old mode, sets the new one and starts
 * again. Walking and flying keep to movementBounds_, while jumps go through the
 * TeleportationManager. The mode outlives a stop, and the next start takes it up.
 */
#include "input/locomotion/NavigationBehaviour.h"

#include <cmath>

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/devices/Devices.h"
#include "engine/math/Math.h"
#include "engine/sound/SoundSource.h"
#include "input/gestures/GestureHandler.h"
#include "input/gestures/GestureManager.h"
#include "input/hints/ControllerTooltipsManager.h"
#include "input/locomotion/TeleportationManager.h"
#include "input/mixedreality/MixedRealityManager.h"
#include "input/player/CameraFadeManager.h"
#include "input/player/VQPlayerManager.h"
#include "shell/ExperienceState.h"

namespace brindlow {

using engine::Clock;
using engine::Vec2;
using engine::Vec3;

COMPONENT(NavigationBehaviour, FIELD(xrOrigin_).Required(), FIELD(hmdTransform_).Required(),
          FIELD(gestureManager_).Required(), FIELD(teleportationManager_).Required(), FIELD(walkMessage_),
          FIELD(flyMessage_), FIELD(teleportMessage_), FIELD(rotateMessage_), FIELD(snapTurnAudioSource_),
          FIELD(mixedRealityManager_).Required(), METHOD(OnTurboMeshStateChanged))

namespace {

constexpr float kMovementThreshold = 0.15f;        // a smaller push acts for one frame only
constexpr float kSpeed = 1.6f, kFastSpeed = 6.4f;  // metres a second
constexpr float kSpeedUpTime = 0.05f;
constexpr float kArrivalDistance = 0.01f;
constexpr float kRotationSpeed = 8, kFastRotationSpeed = 16;  // degrees a second
constexpr float kLeastRotation = 0.05f;
constexpr float kSnapTurnAngle = 90, kSnapTurnFadeTime = 0.1f;
constexpr float kModeHintTime = 2, kNoThumbHintTime = 6;

// Losing the controller or the input focus releases every button, which must not count as a click.
bool IsPrimaryControllerInUse() {
  const engine::Devices& devices = engine::Devices::Get();
  return devices.HasFocus() && devices.Current().Controller(engine::Hand::Right).isTracked;
}

}  // namespace

void NavigationBehaviour::OnWake() {
  Instance = this;
}

void NavigationBehaviour::OnStart() {
  using Self = NavigationBehaviour;
  GestureHandler& primary = Primary();
  primary.MenuPressed.Add(this, &Self::NextNavigationMode);
  primary.TouchStarted.Add(this, &Self::ThumbstickTouchStarted);
  primary.TouchStopped.Add(this, &Self::ThumbstickTouchStopped);
  primary.TouchPressed.Add(this, &Self::ThumbstickClickStarted);
  primary.TouchReleased.Add(this, &Self::ThumbstickClickStopped);
  primary.TouchValueChanged.Add(this, &Self::ThumbstickValueChanged);
  primary.GripStateChanged.Add(this, &Self::GripValueChanged);
  primary.RotatePressed.Add(this, &Self::SnapTurnRight);
  gestureManager_->SecondaryControllerGestureHandler()->RotatePressed.Add(this, &Self::SnapTurnLeft);
  gestureManager_->NavigationOverridden.Add(this, &Self::StopNavigation);
  mixedRealityManager_->MixedRealityModeChanged.Add(this, &Self::OnMixedRealityModeChanged);
}

GestureHandler& NavigationBehaviour::Primary() const {
  return *gestureManager_->PrimaryControllerGestureHandler();
}

void NavigationBehaviour::SetNavigationBounds(const engine::Bounds& bounds) {
  // Stored before the event goes out, as a listener such as NavigationManager reads
  // MovementBounds() for its build. When bounds are set twice in one frame, only the last check
  // runs.
  movementBounds_ = bounds;
  NavigationBoundsChanged(bounds);
  returnInside_.Stop();
  returnInside_ = StartRoutine(ReturnInside());
}

engine::Routine NavigationBehaviour::ReturnInside() {
  co_await engine::NextFrame();  // a scene may place the user itself
  // The point under the head is tested, as the user may stand away from the rig origin. With x
  // bounds of -5 to 5 and the head at x = 7, `inside` has x = 5, and the distance of 2 m starts a
  // teleport.
  const Vec3 head = hmdTransform_->Position();
  const Vec3 feet(head.x, xrOrigin_->Position().y, head.z);
  const Vec3 inside = glm::max(glm::min(feet, movementBounds_.max), LowestPosition());
  if (glm::distance(feet, inside) > kArrivalDistance) TeleportToPoint(PlayerPositioningType::FeetPosition, inside);
}

// Modes ---------------------------------------------------------------------------------------------

void NavigationBehaviour::StartNavigation() {
  isActive_ = true;
  velocity_ = Vec3(0);
  gestureManager_->SetNavigationMode(true);
  if (navigationMode_ == NavigationMode::Teleport) {
    teleportationManager_->ResetTeleport();
    TeleportModeChange(true);
  }
  ShowModeHints();
}

void NavigationBehaviour::StopNavigation() {
  isActive_ = false;
  // navigationMode_ must still hold the mode being left, so SetNavitationMode calls this before it
  // changes the mode. Only Teleport has an arc to close and listeners to tell.
  if (navigationMode_ != NavigationMode::Teleport) return;
  SetTeleportMode(false);
  TeleportModeChange(false);
  teleportationManager_->EndTeleport();
}

void NavigationBehaviour::ResetNavigationMode() {
  SetNavitationMode(NavigationMode::Walk);
}

void NavigationBehaviour::NextNavigationMode() {
  SetNavitationMode(cintooTurboMeshState_ ? NavigationMode::Teleport : GetNextNavigationMode());
}

NavigationMode NavigationBehaviour::GetNextNavigationMode() const {
  switch (navigationMode_) {
    case NavigationMode::Walk:
      return NavigationMode::Fly;
    case NavigationMode::Fly:
      return mixedRealityManager_->IsUsingMixedReality() ? NavigationMode::Rotate : NavigationMode::Teleport;
    case NavigationMode::Teleport:
    case NavigationMode::Rotate:
      return NavigationMode::Walk;
  }
  engine::Log::Error("Unhandled Navigation Mode, returning Walk");
  return NavigationMode::Walk;
}

// Stopped navigation resumes in its old mode: closing the overlay menu arrives here as a menu press.
void NavigationBehaviour::SetNavitationMode(NavigationMode mode) {
  if (isActive_) {
    // Stop under the old mode, then change, then start: leaving Teleport gives back the trigger
    // and grip, and leaving Fly asks for the lift to the floor, before the new mode begins.
    StopNavigation();
    if (std::exchange(navigationMode_, mode) == NavigationMode::Fly) RiseToFloor();
  }
  StartNavigation();
}

// In flight the eyes may have come down to the floor.
void NavigationBehaviour::RiseToFloor() {
  // With the head 1.7 m above the origin and the floor at 0, flight lets the origin sink to -1.7.
  // Walking has no upward part to get out of that, so the feet are put on the floor.
  const Vec3 head = hmdTransform_->Position();
  const float floor = movementBounds_.min.y;
  if (xrOrigin_->Position().y < floor - kArrivalDistance)
    TeleportToPoint(PlayerPositioningType::FeetPosition, {head.x, floor, head.z});
}

// Bare hands and simple controllers have nothing to push.
void NavigationBehaviour::NoticeThumbInput() {
  const bool hasOne =
      engine::Devices::Get().Current().Controller(engine::Hand::Right).thumbInput != engine::ThumbInput::None;
  if (std::exchange(hasThumbInput_, hasOne) != hasOne) ShowModeHints();
}

void NavigationBehaviour::ShowModeHints() const {
  ControllerTooltipsManager* hints = ControllerTooltipsManager::Instance;
  if (!hints) return;
  if (!hasThumbInput_) return hints->DisplayNavigationModeHint("Walking needs a thumbstick", kNoThumbHintTime);
  // The order must be that of the NavigationMode enum, whose value is the index: Rotate is 3 and
  // picks the fourth pair.
  const std::pair<const char*, ControllerTooltipsManager::Message> modes[] = {
      {"Walk", walkMessage_}, {"Fly", flyMessage_}, {"Teleport", teleportMessage_}, {"Rotate", rotateMessage_}};
  const auto& [name, message] = modes[static_cast<int>(navigationMode_)];
  hints->DisplayNavigationModeHint(name, kModeHintTime);
  // Made the default as well, so that a tool which restores the default when it ends brings back
  // this mode's message.
  hints->SetControllerTooltipMessage(ControllerHandedness::Right, ControllerTooltipType::DirectionalInput, message,
                                     true);
}

void NavigationBehaviour::OnMixedRealityModeChanged(bool usingMixedReality) {
  const NavigationMode excluded = usingMixedReality ? NavigationMode::Teleport : NavigationMode::Rotate;
  if (navigationMode_ != excluded) return;
  // While stopped, the field is set directly: SetNavitationMode would start navigation, and would
  // keep the mode that is shut out.
  if (isActive_)
    SetNavitationMode(NavigationMode::Walk);
  else
    navigationMode_ = NavigationMode::Walk;
}

void NavigationBehaviour::OnTurboMeshStateChanged(bool turboMeshState) {
  if (turboMeshState == cintooTurboMeshState_) return;
  SetNavitationMode(turboMeshState ? NavigationMode::Teleport : NavigationMode::Walk);
  cintooTurboMeshState_ = turboMeshState;
  // From here on GripValueChanged ignores the grip, so one that is held at this moment would stay
  // true without this reset.
  if (!turboMeshState) gripState_ = false;
}

// Teleporting ---------------------------------------------------------------------------------------

bool NavigationBehaviour::TeleportIsAllowed() const {
  return teleportationManager_->TeleportIsAllowed();
}

void NavigationBehaviour::SetTeleportIsAllowed(bool isAllowed) {
  if (isAllowed == TeleportIsAllowed()) return;
  teleportationManager_->SetTeleportIsAllowed(isAllowed);
  TeleportIsAllowedStateChanged(isAllowed);
}

void NavigationBehaviour::TeleportToPoint(PlayerPositioningType positioningType, Vec3 position,
                                          std::optional<engine::Quat> rotation, std::optional<float> fadeOutTime,
                                          std::optional<float> fadeInTime, bool matchOrientation) {
  teleportationManager_->PerformTeleport(positioningType, position, rotation, fadeOutTime, fadeInTime,
                                         matchOrientation);
}

void NavigationBehaviour::TeleportIntoModel(PlayerPositioningType positioningType, Vec3 position,
                                            std::optional<engine::Quat> rotation, float fadeOutTime, float fadeInTime,
                                            bool matchOrientation) {
  if (ExperienceState::Instance().IsTableTop()) {
    positioningType = PlayerPositioningType::FeetPosition;
    position.y = VQPlayerManager::FLOOR_HEIGHT;
  }
  TeleportToPoint(positioningType, position, rotation, fadeOutTime, fadeInTime, matchOrientation);
}

// While navigation is stopped the thumbstick belongs to a gesture or a menu.
void NavigationBehaviour::ThumbstickTouchStarted() {
  if (!IsTeleportActive()) return;
  // A trigger or grip that is already held has sent its press to the usual handler, so the arc
  // doesn't open over it. An arc that is open already isn't affected.
  if (!teleportModeActive_ && (Primary().TriggerHeld() || Primary().GripHeld())) return;
  SetTeleportMode(true);
  teleportationManager_->BeginTeleport();
}

void NavigationBehaviour::ThumbstickTouchStopped() {
  // StopNavigation may have closed the arc while the thumb was still on the stick; EndTeleport
  // isn't called again then.
  if (!teleportModeActive_) return;
  SetTeleportMode(false);
  teleportationManager_->EndTeleport();
}

void NavigationBehaviour::ThumbstickClickStarted() {
  thumbstickClicked_ = !Primary().HasTrackpad();
}

void NavigationBehaviour::ThumbstickClickStopped() {
  thumbstickClicked_ = false;
  if (navigationMode_ == NavigationMode::Teleport && IsPrimaryControllerInUse())
    teleportationManager_->PerformTeleport();
}

void NavigationBehaviour::GripValueChanged(bool state) {
  if (cintooTurboMeshState_) gripState_ = state;
}

// Trigger and grip select nothing while the arc is shown.
void NavigationBehaviour::SetTeleportMode(bool isOn) {
  // Touch events and StopNavigation may ask for the same state twice. The check keeps one Restore
  // to each Replace.
  if (std::exchange(teleportModeActive_, isOn) == isOn) return;
  if (isOn) {
    Primary().ReplaceTriggerPressed(this, &NavigationBehaviour::IgnorePress);
    Primary().ReplacePointerGripPressed(this, &NavigationBehaviour::IgnorePress);
  } else {
    Primary().RestoreTriggerPressed(this, &NavigationBehaviour::IgnorePress);
    Primary().RestorePointerGripPressed(this, &NavigationBehaviour::IgnorePress);
  }
}

// Moving --------------------------------------------------------------------------------------------

void NavigationBehaviour::OnUpdate() {
  if (!isActive_) return;
  NoticeThumbInput();
  // thumbstickValue_ keeps the last value that an event brought, so a stick held still goes on
  // moving the user. The squared test takes a push under 0.00001 as none.
  if (glm::dot(thumbstickValue_, thumbstickValue_) < 1e-10f) {
    velocity_ = Vec3(0);  // letting go stops at once
    // The facing arrow goes too, but not during a click: at a desk the arrow key may come up before X.
    if (teleportModeActive_ && !thumbstickClicked_ && !gripState_)
      teleportationManager_->UpdateTeleportParameters(thumbstickValue_, false);
  } else if (navigationMode_ == NavigationMode::Rotate) {
    Rotate();
  } else if (navigationMode_ != NavigationMode::Teleport) {
    WalkOrFly();
  } else if (teleportModeActive_) {
    teleportationManager_->UpdateTeleportParameters(thumbstickValue_, gripState_);
  }
  // Done after the move, so that a small push has had its frame. A stick that came to rest at 0.1
  // would otherwise go on walking at 0.16 metres a second.
  if (glm::length(thumbstickValue_) <= kMovementThreshold) thumbstickValue_ = Vec2(0);
}

// The velocity approaches the wanted one exponentially. The move is its integral over the frame, so that the way
// doesn't depend on the frame rate.
void NavigationBehaviour::WalkOrFly() {
  const float speed = thumbstickClicked_ ? kFastSpeed : kSpeed;
  // The push follows the head's own axes, so in flight the user goes where they look. Walk drops
  // the height without lengthening the rest: looking 60 degrees down halves a forward push.
  Vec3 wanted = speed * (hmdTransform_->Forward() * thumbstickValue_.y + hmdTransform_->Right() * thumbstickValue_.x);
  if (navigationMode_ == NavigationMode::Walk) wanted.y = 0;
  const Vec3 missing = velocity_ - wanted;
  // The share of the velocity gap that is left after this frame. From rest towards 1.6 m/s, a step
  // of 0.05 s leaves 0.37: velocity_ becomes 1.01, and the move is 0.08 - 0.051 = 0.029 m.
  // `missing` has to come from the old velocity_, before that is overwritten.
  const float remaining = std::exp(-Clock::Step() / kSpeedUpTime);
  velocity_ = wanted + missing * remaining;
  xrOrigin_->SetPosition(MovePlayer(wanted * Clock::Step() + missing * kSpeedUpTime * (1 - remaining)));
}

// In flight the head itself may come down to the bounds' floor.
Vec3 NavigationBehaviour::LowestPosition() const {
  // The origin may go as far below the floor as the head is above the origin: with a local head
  // height of 1.7 and a floor at 0 the limit is -1.7, which puts the eyes at 0.
  const float belowFloor = navigationMode_ == NavigationMode::Fly ? hmdTransform_->LocalPosition().y : 0;
  return movementBounds_.min - engine::kUp * belowFloor;
}

// Where the move ends within the bounds. Whoever is outside them, as people at a desk may be, isn't flung back: they
// just get no further out.
Vec3 NavigationBehaviour::MovePlayer(Vec3 move) const {
  const Vec3 place = xrOrigin_->Position();
  // The limits are stretched to take in the present place. With max.x = 5 and the rig at 7, a move
  // of +1 stays at 7, and one of -1 gives 6, which is the next frame's limit. This also keeps
  // `least` from exceeding `most`, which clamp needs.
  const Vec3 least = glm::min(LowestPosition(), place), most = glm::max(movementBounds_.max, place);
  return glm::clamp(place + move, least, most);
}

void NavigationBehaviour::Rotate() {
  const float degrees = thumbstickValue_.x * Clock::Step() * (thumbstickClicked_ ? kFastRotationSpeed : kRotationSpeed);
  if (std::abs(degrees) > kLeastRotation) xrOrigin_->RotateAround(xrOrigin_->Position(), engine::kUp, degrees);
}

void NavigationBehaviour::SnapTurnRight() {
  SnapTurn(kSnapTurnAngle);
}

void NavigationBehaviour::SnapTurnLeft() {
  SnapTurn(-kSnapTurnAngle);
}

void NavigationBehaviour::SnapTurn(float degrees) {
  // A press during a running turn is dropped, so quick presses don't add up to 180 degrees behind
  // one fade.
  if (snapTurn_.IsRunning()) return;
  if (snapTurnAudioSource_) snapTurnAudioSource_->Play();
  snapTurn_ = StartRoutine(TurnBehindFade(degrees));
}

engine::Routine NavigationBehaviour::TurnBehindFade(float degrees) {
  const engine::Ref<CameraFadeManager> fade = CameraFadeManager::Instance;
  if (fade) fade->FadeToColorOverTime({0, 0, 0, 1}, kSnapTurnFadeTime);
  // Waits until the view is black, so that the jump isn't seen. With no fade manager the turn
  // still comes, after the same delay.
  co_await engine::Seconds(kSnapTurnFadeTime);
  // About the head, so the user stays on the spot while the origin swings round them. Rotate turns
  // about the origin instead.
  xrOrigin_->RotateAround(hmdTransform_->Position(), engine::kUp, degrees);
  if (fade) fade->FadeToColorOverTime({0, 0, 0, 0}, kSnapTurnFadeTime);
}

}  // namespace brindlow
