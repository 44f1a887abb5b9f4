#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "engine/math/Types.h"
#include "engine/ui/PointerEvent.h"
#include "input/ControllerInputType.h"
#include "input/IOverlayMenu.h"
#include "shell/PointerInterfaces.h"
#include "shell/Property.h"

namespace brindlow {

class ControllerTooltipMessage;
class GazeManager;
class GazeRayHandler;
class GestureHandler;

// What the thumbstick does to the model. With Tap, the default, it does nothing.
enum class GestureAction {
  None,
  Tap,
  Zoom,
  Move,
  TranslateX,
  TranslateY,
  TranslateZ,
  RotateHV,
  RotateAboutX,
  RotateAboutY,
  RotateAboutZ,
  Position,
  Follow,
  Hold,
};

// The state that both controllers share: whether input is accepted, the current gesture with its thumbstick values,
// selection, and haptic feedback.
class GestureManager : public engine::Component {
  RECORD(GestureManager);

 public:
  static constexpr int kOrder = -500;  // before menus and panels
  enum class HapticEvent { PointerEnter, TriggerPress };

  static inline engine::Ref<GestureManager> Instance;

  engine::Event<> NavigationOverridden;  // a gesture has switched navigation mode off
  engine::Event<bool> GestureEnded;      // true when it ended because navigation mode begins
  engine::Event<bool, ControllerPriority> PointerTriggerStateChanged;  // of a controller whose pointer is on
  engine::Event<bool, ControllerPriority> PointerGripStateChanged;

  GestureHandler* PrimaryControllerGestureHandler() const { return primaryControllerGestureHandler_; }
  GestureHandler* SecondaryControllerGestureHandler() const { return secondaryControllerGestureHandler_; }
  GestureHandler* GetGestureHandlerByControllerPriority(ControllerPriority priority) const;

  // Switches input off while a model loads, and on again.
  void SetActive(bool isActive);
  bool IsActive() const { return isActive_; }
  bool OverlayMenuActive() const { return overlayMenuActive_; }
  void LinkOverlayMenuManager(IOverlayMenu* menu);

  // Gestures: one owner at a time; false when another one has it --------------------------------------
  GestureAction CurrentGesture() const { return gesture_; }
  bool IsPositioning() const { return gesture_ == GestureAction::Position; }
  engine::Component* GestureOwner() const { return gestureOwner_; }
  bool SetGestureOwner(engine::Component* owner);
  void StartZoomGesture(engine::Component* owner);
  void StartMoveGesture(engine::Component* owner);
  void StartRotateGesture();
  void StartRotateYGesture();
  bool StartFollowGesture(engine::Component* owner);
  void EndGesture(bool enteringNavigation = false);
  void ToggleZoomGesture(bool isOn, engine::Component* owner);
  void ToggleRevolveGesture(bool isOn, engine::Component* owner);
  void ToggleRotateGesture(bool isOn, engine::Component* owner);
  void ToggleFollowGesture(bool isOn, engine::Component* owner);
  void Clear();
  void RecognizeGesture(GestureAction gesture);

  // The thumbstick's values for the current gesture.
  PROPERTY(engine::Vec3, GesturePosition)
  PROPERTY(float, GestureValue)
  PROPERTY(bool, IsHold)
  PROPERTY(bool, IsZooming)
  PROPERTY(bool, IsMoving)
  PROPERTY(bool, IsTranslatingX)
  PROPERTY(bool, IsTranslatingY)
  PROPERTY(bool, IsTranslatingZ)
  PROPERTY(bool, IsRotating)
  PROPERTY(bool, IsRotatingAboutX)
  PROPERTY(bool, IsRotatingAboutY)
  PROPERTY(bool, IsRotatingAboutZ)
  PROPERTY(bool, IsFollowing)
  PROPERTY(bool, IsFollowZ)
  PROPERTY(bool, IsNavigating)  // the thumbstick is moving the user

  void DetermineGestureValues();
  void ZeroMovementInput();

  // Navigation ------------------------------------------------------------------------------------------
  void SetNavigationEnabled(bool isEnabled);
  void SetNavigationMode(bool isOn);
  bool IsInNavigationMode() const { return navigationMode_; }

  // A trigger press that no tool took.
  void ProcessSelectionEvent(ControllerPriority priority);
  void PointerTriggerStateHasChanged(bool isDown, ControllerPriority priority);
  void PointerGripStateHasChanged(bool isDown, ControllerPriority priority);

  // Haptic pulses, on the controller whose ray caused the event.
  void HapticFeedback(HapticEvent event, const engine::PointerEvent& pointer);
  void HapticFeedback(HapticEvent event, const GazeRayHandler* ray);
  // On both hands; all times in seconds.
  void HapticFeedbackAfterDelay(float delay, float pulseTime, int pulseCount);

  // No caller yet.
  bool IsTap() const { return gesture_ == GestureAction::Tap; }
  void StartTranslateXGesture(engine::Component* owner);
  void StartTranslateYGesture(engine::Component* owner);
  void StartTranslateZGesture(engine::Component* owner);
  void StartRotateXGesture();
  void StartRotateZGesture();
  bool StartPositionGesture(engine::Component* owner);

 protected:
  void OnWake() override;

 private:
  bool StartOwned(GestureAction gesture, engine::Component* owner);
  void StartFree(GestureAction gesture);
  void ToggleFree(bool isOn, GestureAction gesture);
  void EndIfCurrent(GestureAction gesture);
  void LeaveGesture(GestureAction gesture);
  void LeaveNavigation();
  void ShowHints(GestureAction gesture);
  void OnOverlayMenuActiveStateChanged(bool isOpen);
  engine::Routine Pulse(float delay, float pulseTime, int pulseCount);

  engine::Ref<GazeManager> gazeManager_;
  engine::Ref<GestureHandler> primaryControllerGestureHandler_;
  engine::Ref<GestureHandler> secondaryControllerGestureHandler_;
  std::shared_ptr<ControllerTooltipMessage> moveModeTooltipMessage_, moveModeGripTooltipMessage_,
      revolveModeTooltipMessage_, rotateModeTooltipMessage_, scaleModeTooltipMessage_;

  GestureAction gesture_ = GestureAction::Tap;
  engine::Ref<engine::Component> gestureOwner_;
  bool isActive_ = true;
  bool overlayMenuActive_ = false;
  bool ignoreNavigationMenu_ = false;
  bool navigationMode_ = false;
};

}  // namespace brindlow
