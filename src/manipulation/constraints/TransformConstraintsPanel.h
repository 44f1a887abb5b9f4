/*
 * Declares the panel that edits one object's constraints and the group of controls it needs for
 * each axis. User input arrives at the public handlers, and those for a single axis only add their
 * axis and call a shared private method. That method changes the object through handler_ and
 * refreshes the controls. A caller has to supply the object through
 * UpdateActiveConstrainableObject before the controls have an effect.
 */
#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiText.h"
#include "manipulation/constraints/TransformConstraintHandler.h"
#include "manipulation/constraints/TwoHandleSliderRotConstraints.h"

namespace brindlow {

// The controls of one axis on the constraints panel.
class AxisConstraintControls : public engine::Component {
  RECORD(AxisConstraintControls);

 public:
  engine::Ref<engine::Toggle> lockManipulation, lockRotation;
  engine::Ref<TwoHandleSliderRotConstraints> limitSlider;
  // Disabled and faded as a whole when the axis may not have limits.
  engine::Ref<engine::CanvasGroup> limitControls;  // the slider with its buttons
  engine::Ref<engine::Button> refresh, visualise;
};

// Edits the locks, rotation limits and pivot of one object. It doesn't observe the object: call
// UpdateActiveConstrainableObject again after changing the constraints elsewhere. Template: ConstraintControls.
class TransformConstraintsPanel : public engine::Component {
  RECORD(TransformConstraintsPanel);

 public:
  using Axis = TransformConstraints::Axis;

  // Without an object all others do nothing.
  virtual void UpdateActiveConstrainableObject(IConstrainable* object);
  // The controls' events carry only the new value, so each axis needs a handler of its own. They
  // are registered by member pointer, and as they are virtual, an override is called without
  // registering it again.
  virtual void OnLockManipulationInXToggled(bool isOn) { LockManipulation(Axis::X, isOn); }
  virtual void OnLockManipulationInYToggled(bool isOn) { LockManipulation(Axis::Y, isOn); }
  virtual void OnLockManipulationInZToggled(bool isOn) { LockManipulation(Axis::Z, isOn); }
  virtual void OnLockRotationInXToggled(bool isOn) { LockRotation(Axis::X, isOn); }
  virtual void OnLockRotationInYToggled(bool isOn) { LockRotation(Axis::Y, isOn); }
  virtual void OnLockRotationInZToggled(bool isOn) { LockRotation(Axis::Z, isOn); }
  virtual void OnRefreshXLimitsPressed() { RefreshLimits(Axis::X); }
  virtual void OnRefreshYLimitsPressed() { RefreshLimits(Axis::Y); }
  virtual void OnRefreshZLimitsPressed() { RefreshLimits(Axis::Z); }
  // Degrees, held within 0 and 360.
  virtual void OnRotationLimitXMinSet(float value) { SetMinLimit(Axis::X, value); }
  virtual void OnRotationLimitXMaxSet(float value) { SetMaxLimit(Axis::X, value); }
  virtual void OnRotationLimitYMinSet(float value) { SetMinLimit(Axis::Y, value); }
  virtual void OnRotationLimitYMaxSet(float value) { SetMaxLimit(Axis::Y, value); }
  virtual void OnRotationLimitZMinSet(float value) { SetMinLimit(Axis::Z, value); }
  virtual void OnRotationLimitZMaxSet(float value) { SetMaxLimit(Axis::Z, value); }
  virtual void SetRotationPivotToCentre(bool isOn);
  virtual void SetRotationPivotToPivot(bool isOn);
  // Switches to the other pivot, whereas the two methods above each choose a fixed one.
  void OnPivotButtonPressed();
  void OnVisualiseRotationPressed(Axis axis);

 protected:
  void OnWake() override;

  // Leaves the slider of a usable axis alone, so it can run while the user drags a handle.
  void UpdateTogglesAndFieldswithCorrectValues();
  // Moves the sliders to the object's ranges but doesn't refresh the lock toggles.
  void UpdateSliders();
  void SetPanelToDefaults();
  // Needs an entry in axes_ for each axis. If one is missing, at() throws.
  AxisConstraintControls& ControlsOf(Axis axis) const { return *axes_.at(TransformConstraints::Index(axis)); }

  engine::Ref<TransformConstraintHandler> handler_;
  engine::Ref<IConstrainable> activeObject_;

 private:
  void LockManipulation(Axis axis, bool isOn);
  void LockRotation(Axis axis, bool isOn);
  void RefreshLimits(Axis axis);
  void SetMinLimit(Axis axis, float value);
  void SetMaxLimit(Axis axis, float value);
  void SetLimitButtonsEnabled();

  std::vector<engine::Ref<AxisConstraintControls>> axes_;  // x, y and z
  engine::Ref<engine::UiText> pivotToggleText_;
};

}  // namespace brindlow
