/*
 * Turns the menu's toggle and two radius sliders into sphere radii for the linked
 * TransitionManager. The slider handlers write radii_, and ApplyRadii then pushes the pair back to
 * both sliders and labels and on to the manager. The toggle only decides whether those radii or
 * kEverythingRadius are sent. Other code finds these controls through Instance, which is set by
 * Initialise.
 */
#include "scenes/transition/TransitionInterfaceManager.h"

#include "engine/data/Fields.h"
#include "engine/ui/Slider.h"
#include "engine/ui/UiText.h"
#include "scenes/minimap/MinimapManager.h"
#include "scenes/transition/TransitionManager.h"
#include "ui/menu/InteractionMenuToggle.h"
#include "ui/tooltips/TooltipManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(TransitionInterfaceManager, FIELD(transitionClippingToggle_).Required(), FIELD(innerRadiusSlider_).Required(),
          FIELD(outerRadiusSlider_).Required(), FIELD(innerRadiusText_).Required(), FIELD(outerRadiusText_).Required(),
          METHOD(OnTransitioningModeToggleValueChanged), METHOD(OnInnerRadiusSliderValueChanged),
          METHOD(OnOuterRadiusSliderValueChanged), METHOD(OnRadiusSliderHandleReleased))

namespace {

// Two frames later: the cells react to new radii in the next frame.
void UpdateMinimap() {
  if (MinimapManager* minimap = MinimapManager::Instance) minimap->UpdateMapRenderAfterFrames(2);
}

}  // namespace

void TransitionInterfaceManager::Initialise() {
  // The exchange sets the flag and returns its old value, so a repeated call leaves the link and
  // the user's radii alone.
  if (std::exchange(hasInitialised_, true)) return;
  Instance = this;
  transitionClippingToggle_->SetCanIgnoreResetRequests(true);
  // With no manager yet this only fills the sliders and labels. A manager that wakes later links
  // itself.
  SetLinkedTransitionManager(TransitionManager::Instance);
}

void TransitionInterfaceManager::OnEnable() {
  transitionClippingToggle_->SetHasTooltip(false);
  if (TooltipManager* tooltip = TooltipManager::Instance) tooltip->HideTooltip();
}

void TransitionInterfaceManager::OnDisable() {
  if (transitionClippingToggle_) transitionClippingToggle_->SetHasTooltip(true);
}

void TransitionInterfaceManager::SetAvailableState(bool isAvailable) {
  transitionClippingToggle_->SetSelectableActiveState(isAvailable);
}

void TransitionInterfaceManager::SetToggleIsOnState(bool isOn) {
  transitionClippingToggle_->SetToggleState(isOn, false);
}

void TransitionInterfaceManager::SetLinkedTransitionManager(TransitionManager* manager) {
  // Stored before ApplyRadii, so that the new manager gets its spheres at once: 10 and 20 m, or
  // kEverythingRadius while the toggle is off.
  transitionManager_ = manager;
  radii_ = {};
  ApplyRadii();
}

void TransitionInterfaceManager::SetInnerOuterLimits(float outerLimit) {
  if (outerLimit > currentOuterLimit_) SetOuterLimit(outerLimit);
}

void TransitionInterfaceManager::ResetInnerOuterLimits() {
  // The limit goes first, so that the default outer radius fits: 20 m is slider value 200, exactly
  // the new maximum.
  SetOuterLimit(kInitialOuterLimit);
  radii_ = {};
  ApplyRadii();
}

void TransitionInterfaceManager::SetOuterLimit(float metres) {
  currentOuterLimit_ = metres;
  // Both sliders share one limit and keep their own minimum. A limit of 50 m gives a maximum of
  // 500.
  for (Slider* slider : {innerRadiusSlider_, outerRadiusSlider_})
    slider->SetLimits(slider->Minimum(), metres * TransitionRadii::SLIDER_INCREMENT);
}

void TransitionInterfaceManager::OnTransitioningModeToggleValueChanged(bool isOn) {
  // radii_ is not touched, so switching on again brings back the radii that were set before.
  transitioningActive_ = isOn;
  ApplyRadii();
  UpdateMinimap();
}

void TransitionInterfaceManager::OnInnerRadiusSliderValueChanged(float value) {
  // May move the outer radius too: value 250 with the outer at 20 m makes both 25 m, which is why
  // ApplyRadii refreshes both sliders.
  radii_.SetInner(value);
  ApplyRadii();
}

void TransitionInterfaceManager::OnOuterRadiusSliderValueChanged(float value) {
  radii_.SetOuter(value);
  ApplyRadii();
}

void TransitionInterfaceManager::OnRadiusSliderHandleReleased() {
  // The map is redrawn when the handle is let go; during the drag only the spheres and labels
  // follow.
  UpdateMinimap();
}

void TransitionInterfaceManager::ApplyRadii() {
  UpdateSliders();
  if (!transitionManager_) return;
  if (transitioningActive_)
    transitionManager_->UpdateSpheres(radii_.inner, radii_.outer);
  else
    transitionManager_->UpdateSpheres(TransitionManager::kEverythingRadius, TransitionManager::kEverythingRadius);
}

void TransitionInterfaceManager::UpdateSliders() {
  // Set quietly, since a change event here would lead back through the slider handlers into
  // ApplyRadii.
  innerRadiusSlider_->SetValueQuietly(radii_.inner * TransitionRadii::SLIDER_INCREMENT);
  outerRadiusSlider_->SetValueQuietly(radii_.outer * TransitionRadii::SLIDER_INCREMENT);
  UpdateTextLabels();
}

void TransitionInterfaceManager::UpdateTextLabels() {
  innerRadiusText_->SetText(fmt::format("Inner: {}m", TransitionRadii::RadiusToString(radii_.inner)));
  outerRadiusText_->SetText(fmt::format("Outer: {}m", TransitionRadii::RadiusToString(radii_.outer)));
}

}  // namespace brindlow
