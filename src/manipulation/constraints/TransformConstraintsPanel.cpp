/*
 * Connects the controls of the three axes to the constraints of one active object. OnWake
 * registers the handlers, which pass each change with its axis to the TransformConstraintHandler
 * and then show again what the change may have affected. Values flow back in two ways:
 * UpdateTogglesAndFieldswithCorrectValues reads the locks, and UpdateSliders reads the ranges.
 * Both end in SetLimitButtonsEnabled, which decides whose limits can be edited.
 */
#include "manipulation/constraints/TransformConstraintsPanel.h"

#include <algorithm>

#include "engine/data/Fields.h"

namespace brindlow {

COMPONENT(AxisConstraintControls, FIELD(lockManipulation).Required(), FIELD(lockRotation).Required(),
          FIELD(limitSlider).Required(), FIELD(limitControls).Required(), FIELD(refresh).Required(),
          FIELD(visualise).Required())
COMPONENT(TransformConstraintsPanel, FIELD(handler_).Required(), FIELD(axes_), FIELD(pivotToggleText_).Required(),
          METHOD(OnPivotButtonPressed), METHOD(SetRotationPivotToCentre), METHOD(SetRotationPivotToPivot))

namespace {

constexpr float kFullCircle = 360;
constexpr float kSwitchedOffAlpha = 0.3f;

using Panel = TransformConstraintsPanel;
// One axis's handlers as member pointers, so that OnWake can register all axes in one loop.
struct AxisHandlers {
  void (Panel::*lockManipulation)(bool);
  void (Panel::*lockRotation)(bool);
  void (Panel::*setMinimum)(float);
  void (Panel::*setMaximum)(float);
  void (Panel::*refresh)();
};
// Indexed by TransformConstraints::Index, so the rows must stay in the order x, y, z.
constexpr AxisHandlers kHandlers[] = {
    {&Panel::OnLockManipulationInXToggled, &Panel::OnLockRotationInXToggled, &Panel::OnRotationLimitXMinSet,
     &Panel::OnRotationLimitXMaxSet, &Panel::OnRefreshXLimitsPressed},
    {&Panel::OnLockManipulationInYToggled, &Panel::OnLockRotationInYToggled, &Panel::OnRotationLimitYMinSet,
     &Panel::OnRotationLimitYMaxSet, &Panel::OnRefreshYLimitsPressed},
    {&Panel::OnLockManipulationInZToggled, &Panel::OnLockRotationInZToggled, &Panel::OnRotationLimitZMinSet,
     &Panel::OnRotationLimitZMaxSet, &Panel::OnRefreshZLimitsPressed},
};

}  // namespace

void TransformConstraintsPanel::OnWake() {
  for (const Axis axis : TransformConstraints::kAxes) {
    const AxisConstraintControls& controls = ControlsOf(axis);
    const AxisHandlers& handlers = kHandlers[TransformConstraints::Index(axis)];
    controls.lockManipulation->Changed.Add(this, handlers.lockManipulation);
    controls.lockRotation->Changed.Add(this, handlers.lockRotation);
    controls.limitSlider->MinimumSet.Add(this, handlers.setMinimum);
    controls.limitSlider->MaximumSet.Add(this, handlers.setMaximum);
    controls.refresh->Clicked.Add(this, handlers.refresh);
    // This handler takes the axis as an argument, so the lambda captures it and no row in the
    // table is needed.
    controls.visualise->Clicked.Add(this, [this, axis] { OnVisualiseRotationPressed(axis); });
  }
}

// Null is allowed and puts the locks and sliders back to their defaults.
void TransformConstraintsPanel::UpdateActiveConstrainableObject(IConstrainable* object) {
  activeObject_ = object;
  if (!object) return SetPanelToDefaults();
  pivotToggleText_->SetText(std::string(engine::EnumText(object->Constraints()->PivotType())));
  UpdateTogglesAndFieldswithCorrectValues();
  UpdateSliders();
}

// The controls ------------------------------------------------------------------------------------

void TransformConstraintsPanel::LockManipulation(Axis axis, bool isOn) {
  if (activeObject_) handler_->ConstrainManipulation(*activeObject_, axis, isOn);
}

void TransformConstraintsPanel::LockRotation(Axis axis, bool isOn) {
  if (!activeObject_) return;
  // Taking the lock on or off can change which axes may have limits, so all axes are shown again
  // below. A slider that becomes unusable returns to the full circle there.
  handler_->ConstrainRotation(*activeObject_, axis, isOn);
  UpdateTogglesAndFieldswithCorrectValues();
  handler_->ClearVisuals();
}

void TransformConstraintsPanel::RefreshLimits(Axis axis) {
  if (!activeObject_) return;
  handler_->SetRotationMin(*activeObject_, axis, 0, false);
  handler_->SetRotationMax(*activeObject_, axis, kFullCircle, false);
  // The new range didn't come from the slider, so its handles have to be moved to 0 and 360.
  UpdateSliders();
  handler_->ClearVisuals();
}

void TransformConstraintsPanel::SetMinLimit(Axis axis, float value) {
  if (!activeObject_) return;
  // Values outside the circle are held at its ends: -5 becomes 0 and 370 becomes 360. The slider
  // isn't updated for a usable axis, since it is where the value came from.
  handler_->SetRotationMin(*activeObject_, axis, std::clamp(value, 0.0f, kFullCircle), true);
  UpdateTogglesAndFieldswithCorrectValues();
}

void TransformConstraintsPanel::SetMaxLimit(Axis axis, float value) {
  if (!activeObject_) return;
  handler_->SetRotationMax(*activeObject_, axis, std::clamp(value, 0.0f, kFullCircle), true);
  UpdateTogglesAndFieldswithCorrectValues();
}

void TransformConstraintsPanel::SetRotationPivotToCentre(bool isOn) {
  // Only switching on counts. Being switched off says nothing about which pivot is wanted.
  if (activeObject_ && isOn) handler_->SetRotationPivot(*activeObject_, TransformConstraints::RotationPivot::Centre);
}

void TransformConstraintsPanel::SetRotationPivotToPivot(bool isOn) {
  if (activeObject_ && isOn) handler_->SetRotationPivot(*activeObject_, TransformConstraints::RotationPivot::Pivot);
}

void TransformConstraintsPanel::OnPivotButtonPressed() {
  // The text comes from the value that SwapPivot has just set, so the two agree.
  if (activeObject_) pivotToggleText_->SetText(handler_->SwapPivot(*activeObject_));
}

void TransformConstraintsPanel::OnVisualiseRotationPressed(Axis axis) {
  if (activeObject_) handler_->VisualiseLimits(*activeObject_, axis);
}

// Showing the constraints -----------------------------------------------------------------------------

void TransformConstraintsPanel::UpdateTogglesAndFieldswithCorrectValues() {
  if (!activeObject_) return;
  for (const Axis axis : TransformConstraints::kAxes) {
    ControlsOf(axis).lockManipulation->SetOnQuietly(activeObject_->Constraints()->LockManipulationIn(axis));
    ControlsOf(axis).lockRotation->SetOnQuietly(activeObject_->Constraints()->LockRotationIn(axis));
  }
  SetLimitButtonsEnabled();
}

void TransformConstraintsPanel::UpdateSliders() {
  if (!activeObject_) return;
  for (const Axis axis : TransformConstraints::kAxes) {
    // The minimum may be larger than the maximum, and the slider then shows the range as inversed.
    const auto [min, max] = activeObject_->Constraints()->LocalRange(axis);
    ControlsOf(axis).limitSlider->UpdateWithLimits(min, max);
  }
  SetLimitButtonsEnabled();
}

void TransformConstraintsPanel::SetPanelToDefaults() {
  for (const auto& controls : axes_) {
    controls->lockManipulation->SetOnQuietly(false);
    controls->lockRotation->SetOnQuietly(false);
    controls->limitSlider->UpdateWithLimits(0, kFullCircle);
  }
  SetLimitButtonsEnabled();
}

// At most one axis has a range.
void TransformConstraintsPanel::SetLimitButtonsEnabled() {
  if (!activeObject_) return;
  const TransformConstraints& constraints = *activeObject_->Constraints();
  for (const Axis axis : TransformConstraints::kAxes) {
    // If x has limits, only x stays usable, because HasRotationalLimits then rules out y and z.
    // With no limits at all, each axis is usable unless its rotation is locked.
    const bool isUsable =
        !constraints.LockRotationIn(axis) && (constraints.LimitRotationIn(axis) || !constraints.HasRotationalLimits());
    ControlsOf(axis).limitControls->SetInteractable(isUsable);
    ControlsOf(axis).limitControls->SetAlpha(isUsable ? 1 : kSwitchedOffAlpha);
    // UpdateWithLimits raises no event, so this changes only the display and not the object's
    // limits.
    if (!isUsable) ControlsOf(axis).limitSlider->UpdateWithLimits(0, kFullCircle);
  }
}

}  // namespace brindlow
