/*
 * Keeps one current gesture for both controllers and turns the push of the primary thumbstick into
 * flags and values for that gesture, or for navigation while its mode is on. The start, end,
 * toggle and clear methods all lead to RecognizeGesture, where the old gesture's flags are
 * switched off before the new one becomes current. DetermineGestureValues reads the push stored in
 * the primary GestureHandler, so a new push must be stored there before the call. Selection and
 * haptic feedback go by the rays of the GazeManager, which tell the two controllers apart.
 */
#include "input/gestures/GestureManager.h"

#include "engine/data/Fields.h"
#include "input/controllers/KelvaneControllerManager.h"
#include "input/gestures/GestureHandler.h"
#include "input/gestures/StickLean.h"
#include "input/hints/ControllerTooltipsManager.h"
#include "input/pointer/GazeManager.h"
#include "input/pointer/GazeRayHandler.h"

namespace brindlow {

using engine::Vec2;
using engine::Vec3;

// The required three are used below mostly without a null check, so a scene has to set them.
COMPONENT(GestureManager, FIELD(gazeManager_).Required(), FIELD(primaryControllerGestureHandler_).Required(),
          FIELD(secondaryControllerGestureHandler_).Required(), FIELD(moveModeTooltipMessage_),
          FIELD(moveModeGripTooltipMessage_), FIELD(revolveModeTooltipMessage_), FIELD(rotateModeTooltipMessage_),
          FIELD(scaleModeTooltipMessage_))

namespace {

// A push of 0.2 gives 0.04 and doesn't move the user, one of 0.3 gives 0.09 and does. The limit is
// a length of about 0.22.
constexpr float kNavigationDeadZone = 0.05f;  // squared length
constexpr float kTriggerPulse = 0.1f, kEnterPulse = 0.07f;

// Those of the object, or else of its parent.
template <class Handler>
std::vector<Handler*> FindHandlers(const engine::SceneObject& object) {
  // Handlers on the object itself hide those of its parent, and the search goes up one level at
  // most.
  std::vector<Handler*> handlers = object.GetAll<Handler>();
  if (handlers.empty() && object.Parent()) handlers = object.Parent()->GetAll<Handler>();
  return handlers;
}

// Returns whether handlers were found, even if some were destroyed before their turn, so that the
// caller can fall back on another kind of handler.
template <class Handler, class Call>
bool CallHandlers(const engine::SceneObject& object, Call&& call) {
  std::vector<engine::Ref<Handler>> handlers;  // the first may destroy the others
  for (Handler* handler : FindHandlers<Handler>(object)) handlers.emplace_back(handler);
  for (const auto& handler : handlers)
    if (handler) call(*handler);
  return !handlers.empty();
}

}  // namespace

void GestureManager::OnWake() {
  Instance = this;
}

GestureHandler* GestureManager::GetGestureHandlerByControllerPriority(ControllerPriority priority) const {
  return priority == ControllerPriority::Primary ? primaryControllerGestureHandler_
                                                 : secondaryControllerGestureHandler_;
}

// The push is zeroed on both switches, so one from before the change has no effect until the
// controller reports a new value.
void GestureManager::SetActive(bool isActive) {
  isActive_ = isActive;
  ZeroMovementInput();
}

void GestureManager::LinkOverlayMenuManager(IOverlayMenu* menu) {
  menu->OverlayMenuActiveStateChanged.Add(this, &GestureManager::OnOverlayMenuActiveStateChanged);
}

// Gestures ------------------------------------------------------------------------------------------

bool GestureManager::SetGestureOwner(engine::Component* owner) {
  // The present owner may ask again, and so change from one gesture to another. A null owner is
  // refused as well while somebody else is recorded.
  if (gestureOwner_ && gestureOwner_ != owner) return false;
  gestureOwner_ = owner;
  return true;
}

bool GestureManager::StartOwned(GestureAction gesture, engine::Component* owner) {
  // Ownership is settled first, so a refused start leaves the current gesture, its flags and its
  // hints as they were.
  if (!SetGestureOwner(owner)) return false;
  RecognizeGesture(gesture);
  return true;
}
void GestureManager::StartFree(GestureAction gesture) {
  // Drops whoever owned the gesture without asking, so a free gesture can replace an owned one.
  // Afterwards the next owned start succeeds for anyone.
  gestureOwner_ = nullptr;
  RecognizeGesture(gesture);
}

void GestureManager::StartZoomGesture(engine::Component* owner) {
  StartOwned(GestureAction::Zoom, owner);
}
void GestureManager::StartMoveGesture(engine::Component* owner) {
  StartOwned(GestureAction::Move, owner);
}
void GestureManager::StartTranslateXGesture(engine::Component* owner) {
  StartOwned(GestureAction::TranslateX, owner);
}
void GestureManager::StartTranslateYGesture(engine::Component* owner) {
  StartOwned(GestureAction::TranslateY, owner);
}
void GestureManager::StartTranslateZGesture(engine::Component* owner) {
  StartOwned(GestureAction::TranslateZ, owner);
}
void GestureManager::StartRotateGesture() {
  StartFree(GestureAction::RotateHV);
}
void GestureManager::StartRotateXGesture() {
  StartFree(GestureAction::RotateAboutX);
}
void GestureManager::StartRotateYGesture() {
  StartFree(GestureAction::RotateAboutY);
}
void GestureManager::StartRotateZGesture() {
  StartFree(GestureAction::RotateAboutZ);
}

bool GestureManager::StartPositionGesture(engine::Component* owner) {
  // False also when the gesture is already running, even for its own owner. True therefore means
  // that this call has started it.
  return gesture_ != GestureAction::Position && StartOwned(GestureAction::Position, owner);
}
bool GestureManager::StartFollowGesture(engine::Component* owner) {
  return gesture_ != GestureAction::Follow && StartOwned(GestureAction::Follow, owner);
}

// Ending is a change to Tap, which also releases the owner. GestureEnded is raised even if Tap was
// current already.
void GestureManager::EndGesture(bool enteringNavigation) {
  StartFree(GestureAction::Tap);
  GestureEnded(enteringNavigation);
}

void GestureManager::EndIfCurrent(GestureAction gesture) {
  // Switching off a mode that has since been replaced must not end its successor: turning zoom off
  // during Follow does nothing.
  if (gesture_ == gesture) EndGesture();
}

void GestureManager::ToggleZoomGesture(bool isOn, engine::Component* owner) {
  if (isOn)
    StartZoomGesture(owner);
  else
    EndIfCurrent(GestureAction::Zoom);
}
void GestureManager::ToggleFree(bool isOn, GestureAction gesture) {
  if (isOn)
    StartFree(gesture);
  else
    EndIfCurrent(gesture);
}
void GestureManager::ToggleRevolveGesture(bool isOn, engine::Component*) {
  ToggleFree(isOn, GestureAction::RotateAboutY);
}
void GestureManager::ToggleRotateGesture(bool isOn, engine::Component*) {
  ToggleFree(isOn, GestureAction::RotateHV);
}
void GestureManager::ToggleFollowGesture(bool isOn, engine::Component*) {
  if (isOn)
    StartFollowGesture(nullptr);
  else
    EndIfCurrent(GestureAction::Follow);
}

void GestureManager::Clear() {
  StartFree(GestureAction::None);
}

void GestureManager::RecognizeGesture(GestureAction gesture) {
  // A repeated start raises no events and leaves the flags alone, so a movement under way isn't
  // interrupted.
  if (gesture == gesture_) return;
  LeaveGesture(gesture_);
  // Tap is exempt because SetNavigationMode ends the gesture through it just after switching
  // navigation on. Without the exception the mode would switch itself off again at once.
  if (gesture != GestureAction::Tap) LeaveNavigation();
  gesture_ = gesture;
  ShowHints(gesture);
}

// Covers the gestures whose flags DetermineGestureValues sets. Once the gesture has changed, that
// method no longer touches the old flags, so they would stay on.
void GestureManager::LeaveGesture(GestureAction gesture) {
  switch (gesture) {
    case GestureAction::Zoom:
      return SetIsZooming(false);
    case GestureAction::RotateHV:
      return SetIsRotating(false);
    case GestureAction::RotateAboutY:
      return SetIsRotatingAboutY(false);
    case GestureAction::Follow:
      SetIsFollowing(false);
      return SetIsFollowZ(false);
    default:
      return;
  }
}

void GestureManager::LeaveNavigation() {
  // The flag is cleared before the event, so subscribers already find navigation off, and a second
  // call raises nothing.
  if (!std::exchange(navigationMode_, false)) return;
  NavigationOverridden();
}

void GestureManager::ShowHints(GestureAction gesture) {
  ControllerTooltipsManager* hints = ControllerTooltipsManager::Instance;
  if (!hints) return;
  constexpr auto kRight = ControllerHandedness::Right;
  const auto show = [&](ControllerTooltipType button, const std::shared_ptr<ControllerTooltipMessage>& message) {
    hints->SetControllerTooltipMessage(kRight, button, message, false);
  };
  switch (gesture) {
    case GestureAction::None:
    case GestureAction::Tap:
      // Both hints are restored because Follow replaces the one for the grip too.
      hints->RestoreDefaultControllerTooltipMessage(kRight, ControllerTooltipType::DirectionalInput);
      return hints->RestoreDefaultControllerTooltipMessage(kRight, ControllerTooltipType::Grip);
    case GestureAction::Zoom:
      return show(ControllerTooltipType::DirectionalInput, scaleModeTooltipMessage_);
    case GestureAction::RotateHV:
      return show(ControllerTooltipType::DirectionalInput, rotateModeTooltipMessage_);
    case GestureAction::RotateAboutY:
      return show(ControllerTooltipType::DirectionalInput, revolveModeTooltipMessage_);
    case GestureAction::Follow:
      show(ControllerTooltipType::DirectionalInput, moveModeTooltipMessage_);
      return show(ControllerTooltipType::Grip, moveModeGripTooltipMessage_);
    default:
      return;
  }
}

void GestureManager::DetermineGestureValues() {
  // While navigation is off, a tool or a panel that is carried uses the thumbstick.
  const Vec2 push = ignoreNavigationMenu_ ? Vec2(0) : primaryControllerGestureHandler_->TouchPadValue();
  // This is a squared length as well: a push longer than 0.00001 counts, which leaves out little
  // more than a stick at rest.
  const bool isPushed = glm::dot(push, push) >= 1e-10f;
  // Navigation comes before the gesture, so one push never moves the user and the model together.
  if (navigationMode_) {
    const bool moves = glm::dot(push, push) >= kNavigationDeadZone;
    SetIsNavigating(moves);
    // Inside the dead zone the position becomes zero. With no push at all the last position stays,
    // and IsNavigating tells that it no longer applies.
    if (isPushed) SetGesturePosition(moves ? Vec3(push, 0) : Vec3(0));
    return;
  }
  switch (gesture_) {
    case GestureAction::Zoom:
      // The flag follows the push, but the value is written only during one. After release the old
      // value remains, so readers have to look at the flag first.
      SetIsZooming(isPushed);
      if (isPushed) SetGestureValue(push.y);
      return;
    case GestureAction::RotateHV:
      SetIsRotating(isPushed);
      if (isPushed) SetGesturePosition(Vec3(push, 0));
      return;
    case GestureAction::RotateAboutY:
      SetIsRotatingAboutY(isPushed);
      if (isPushed) SetGestureValue(push.x);
      return;
    case GestureAction::Follow:
      SetIsFollowing(isPushed);
      // Needs the click held besides the push. A push alone makes the model follow and leaves the
      // value unchanged.
      SetIsFollowZ(isPushed && primaryControllerGestureHandler_->IsTouchpadHeld());
      // Whoever presses a trackpad at its side only wants the model to follow.
      if (IsFollowZ())
        SetGestureValue(primaryControllerGestureHandler_->HasTrackpad() ? StickLean(push.y, push.x) : push.y);
      return;
    default:
      return;
  }
}

void GestureManager::ZeroMovementInput() {
  if (!primaryControllerGestureHandler_) return;
  // The order matters: the stored push is zeroed first, then the flags are derived from it, and
  // subscribers hear of it last, when both agree.
  primaryControllerGestureHandler_->SetTouchPadValue(Vec2(0));
  DetermineGestureValues();  // else the model would go on moving by itself
  primaryControllerGestureHandler_->TouchValueHasChanged();
}

// Navigation ------------------------------------------------------------------------------------------

void GestureManager::SetNavigationEnabled(bool isEnabled) {
  // The two flags are opposites, so being unequal means that the wanted state is already set.
  // Enabling with ignoreNavigationMenu_ false returns here and raises no second MenuPressed.
  if (isEnabled != ignoreNavigationMenu_) return;
  // Must precede DetermineGestureValues, which then takes the push as zero and switches off the
  // current gesture's movement flags.
  ignoreNavigationMenu_ = !isEnabled;
  if (isEnabled) return primaryControllerGestureHandler_->MenuHasBeenPressed();
  DetermineGestureValues();  // a thumbstick that is held still reports no new value
  SetIsNavigating(false);
  LeaveNavigation();
}

void GestureManager::SetNavigationMode(bool isOn) {
  navigationMode_ = isOn;
  // The mode is already on when GestureEnded is raised with true, so its subscribers can rely on
  // IsInNavigationMode.
  if (isOn) EndGesture(true);
}

void GestureManager::OnOverlayMenuActiveStateChanged(bool isOpen) {
  // Stored before navigation changes, since that raises events whose subscribers may ask
  // OverlayMenuActive.
  overlayMenuActive_ = isOpen;
  SetNavigationEnabled(!isOpen);
}

// Selection and events ----------------------------------------------------------------------------------

void GestureManager::ProcessSelectionEvent(ControllerPriority priority) {
  GazeRayHandler* ray = priority == ControllerPriority::Primary ? gazeManager_->PointerRay() : gazeManager_->MenuRay();
  if (!ray || !ray->IsOnHologram() || ray->IsOnUI() || !ray->FocusedObject()) return;
  const engine::SceneObject& focused = *ray->FocusedObject();
  // A click is the fallback for objects without a selection handler. Where one is found, no
  // pointer click follows.
  if (CallHandlers<ISelectionHandler>(focused, [&](ISelectionHandler& handler) { handler.OnSelect(ray); })) return;
  CallHandlers<engine::IPointerClickHandler>(focused,
                                             [](engine::IPointerClickHandler& handler) { handler.OnPointerClick({}); });
}

void GestureManager::PointerTriggerStateHasChanged(bool isDown, ControllerPriority priority) {
  PointerTriggerStateChanged(isDown, priority);
}
void GestureManager::PointerGripStateHasChanged(bool isDown, ControllerPriority priority) {
  PointerGripStateChanged(isDown, priority);
}

// Haptics -------------------------------------------------------------------------------------------------

void GestureManager::HapticFeedback(HapticEvent event, const engine::PointerEvent& pointer) {
  HapticFeedback(event, gazeManager_->GetGazeRayForPointerEventData(pointer));
}

void GestureManager::HapticFeedback(HapticEvent event, const GazeRayHandler* ray) {
  KelvaneControllerManager* controllers = KelvaneControllerManager::Instance;
  if (!ray || !controllers) return;
  // A ray other than the pointer's counts as the left hand's.
  controllers->SendHaptics(ray == gazeManager_->PointerRay() ? ControllerHandedness::Right : ControllerHandedness::Left,
                           1, event == HapticEvent::TriggerPress ? kTriggerPulse : kEnterPulse);
}

void GestureManager::HapticFeedbackAfterDelay(float delay, float pulseTime, int pulseCount) {
  StartRoutine(Pulse(delay, pulseTime, pulseCount));
}

engine::Routine GestureManager::Pulse(float delay, float pulseTime, int pulseCount) {
  co_await engine::Seconds(delay);
  // The wait is counted from the start of a pulse, so half its length is silent: pulses of 0.1 s
  // after a delay of 1 s start at about 1, 1.15 and 1.3 s. With a count of zero nothing is sent.
  for (int i = 0; i < pulseCount; ++i) {
    // Looked up anew for each pulse, as the manager may have gone during the wait.
    if (KelvaneControllerManager* controllers = KelvaneControllerManager::Instance) {
      controllers->SendHaptics(ControllerHandedness::Right, 1, pulseTime);
      controllers->SendHaptics(ControllerHandedness::Left, 1, pulseTime);
    }
    co_await engine::Seconds(1.5 * pulseTime);
  }
}

}  // namespace brindlow
