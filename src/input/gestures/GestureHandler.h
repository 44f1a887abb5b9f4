#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "input/ControllerInputType.h"
#include "input/gestures/ButtonEvent.h"

namespace brindlow {

class GestureManager;
class KelvaneControllerHandler;

// The events of one controller's buttons and thumbstick, for tools. No press is raised while input is blocked, as by an
// open overlay menu or a loading model. Exception: the menu controller's trigger, whose press is raised then, but not
// its release.
class GestureHandler : public engine::Component {
  RECORD(GestureHandler);

 public:
  engine::Event<> TouchStarted, TouchStopped;  // of the thumb on the stick
  engine::Event<engine::Vec2> TouchValueChanged;
  ButtonEvent TouchUpPressed, TouchDownPressed, TouchPressed;
  engine::Event<> TouchReleased;
  ButtonEvent TriggerPressed;  // without subscribers a press selects what the ray points at
  engine::Event<> TriggerReleased;
  ButtonEvent GripPressed;
  engine::Event<> GripReleased;
  engine::Event<> MenuPressed, RotatePressed;
  engine::Event<bool> TriggerStateChanged, GripStateChanged;
  engine::Event<> DoubleGripPressed;  // of the secondary controller, while both grips are held

  engine::SceneObject* HandIdleTransformLocation() const { return controllerIdleTransformLocation_; }
  engine::Vec2 TouchPadValue() const { return touchpadValue_; }
  void SetTouchPadValue(engine::Vec2 value) { touchpadValue_ = value; }
  bool IsTouchpadHeld() const { return click_.isHeld; }
  bool HasTrackpad() const;  // in place of a thumbstick: each push is a click, too
  bool IsPushedFast() const { return click_.isHeld && !HasTrackpad(); }
  bool TriggerHeld() const { return trigger_.isHeld; }
  bool GripHeld() const { return grip_.isHeld; }
  bool TriggerPressedHasSubscriptions() const { return TriggerPressed.Count() > 0; }
  bool BlockTrigger() const { return blockTrigger_; }
  void SetBlockTrigger(bool block) { blockTrigger_ = block; }
  bool CanPerformTriggerPress() const;

  // For a tool that needs a button for itself. Each Replace needs its Restore; they nest.
  template <class T, class Base>
  void ReplaceTriggerPressed(T* tool, void (Base::*method)()) {
    TriggerPressed.Replace(tool, method);
  }
  template <class T, class Base>
  void RestoreTriggerPressed(T* tool, void (Base::*method)()) {
    TriggerPressed.Restore(tool, method);
  }
  template <class T, class Base>
  void ReplacePointerGripPressed(T* tool, void (Base::*method)()) {
    GripPressed.Replace(tool, method);
  }
  template <class T, class Base>
  void RestorePointerGripPressed(T* tool, void (Base::*method)()) {
    GripPressed.Restore(tool, method);
  }

  // Called by the controller for each change of an input. It reports a press as down, down, up.
  void ControllerValueChange(ControllerInputType type, bool isDown);
  void ControllerValueChange(ControllerInputType type, engine::Vec2 value);

  void DetermineTouchpadPress();
  void MenuHasBeenPressed() { MenuPressed(); }
  void TouchValueHasChanged() { TouchValueChanged(touchpadValue_); }

  // No caller yet.
  bool GripIsPressed() const { return grip_.isPressed; }
  // Silences the clicks upwards and downwards too.
  template <class T, class Base>
  void ReplaceTouchPressed(T* tool, void (Base::*method)()) {
    TouchPressed.Replace(tool, method);
    TouchUpPressed.Silence(tool);
    TouchDownPressed.Silence(tool);
  }
  template <class T, class Base>
  void RestoreTouchPressed(T* tool, void (Base::*method)()) {
    TouchPressed.Restore(tool, method);
    TouchUpPressed.EndSilence(tool);
    TouchDownPressed.EndSilence(tool);
  }

 protected:
  void OnUpdate() override;

 private:
  // Turns the controller's repeated reports of a button into one press and one release.
  struct Edge {
    bool isPressed = false;  // since the first report only
    bool isHeld = false;     // from the second one on
    bool pressWasRaised = false;
    bool Report(bool isDown);  // whether the state has changed
    bool IsDown() const { return isPressed || isHeld; }
  };

  static bool ShouldRaise(bool isPressed, bool isAllowed, bool& pressWasRaised);
  bool IsPrimary() const;
  ControllerPriority Priority() const;
  void ChangeTrigger(bool isDown);
  void ChangeGrip(bool isDown);
  void PressGrip();
  void ReleaseGrip();
  void ChangeTouch(bool isDown);
  void ChangeClick(bool isDown);
  void ClickUpOrDown();
  void ChangeMenuButton(bool isDown);
  void ChangeRotateButton(bool isDown);
  engine::Routine DelayGrip();

  engine::Ref<KelvaneControllerHandler> attachedControllerHandler_;
  engine::Ref<GestureManager> gestureManager_;
  engine::Ref<engine::SceneObject> controllerIdleTransformLocation_;
  Edge touch_, click_, trigger_, grip_;
  bool triggerStateWasRaised_ = false;
  bool pointerTriggerWasRaised_ = false;
  engine::Vec2 touchpadValue_{0};
  bool menuButtonPressed_ = false;
  bool rotateButtonPressed_ = false;
  bool blockTrigger_ = false;
};

}  // namespace brindlow
