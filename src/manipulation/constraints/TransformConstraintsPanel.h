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
  engine::Ref<engine::CanvasGroup> limitControls;  // the slider with its buttons
  engine::Ref<engine::Button> refresh, visualise;
};

// Edits the locks, rotation limits and pivot of one object. It doesn't watch the object: after changing its
// constraints elsewhere, hand it over again. Template: ConstraintControls.
class TransformConstraintsPanel : public engine::Component {
  RECORD(TransformConstraintsPanel);

 public:
  using Axis = TransformConstraints::Axis;

  // Without an object all others do nothing.
  virtual void UpdateActiveConstrainableObject(IConstrainable* object);
  virtual void OnLockManipulationToggled(Axis axis, bool isOn);
  virtual void OnLockRotationToggled(Axis axis, bool isOn);
  virtual void OnRefreshLimitsPressed(Axis axis);
  virtual void OnRotationLimitMinSet(Axis axis, float value);  // both held within 0 and 360
  virtual void OnRotationLimitMaxSet(Axis axis, float value);
  virtual void SetRotationPivotToCentre(bool isOn);
  virtual void SetRotationPivotToPivot(bool isOn);
  void OnPivotButtonPressed();
  void OnVisualiseRotationPressed(Axis axis);

 protected:
  void OnWake() override;

  void UpdateTogglesAndFieldswithCorrectValues();
  void UpdateSliders();
  void SetPanelToDefaults();

  engine::Ref<TransformConstraintHandler> handler_;
  engine::Ref<IConstrainable> activeObject_;

 private:
  AxisConstraintControls& ControlsOf(Axis axis) const { return *axes_.at(TransformConstraints::Index(axis)); }
  void SetLimitButtonsEnabled();

  std::vector<engine::Ref<AxisConstraintControls>> axes_;  // x, y and z
  engine::Ref<engine::UiText> pivotToggleText_;
};

}  // namespace brindlow
