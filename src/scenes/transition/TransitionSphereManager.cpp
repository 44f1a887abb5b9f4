/*
 * Edits a pair of radii through two sliders, one of which is shown at a time. Edit picks the
 * slider, button and label to show. The value handlers read their slider into radii_, and
 * ApplyRadii writes the pair back to both sliders, the label and the linked manager. radii_
 * belongs to this component and is separate from the menu's pair.
 */
#include "scenes/transition/TransitionSphereManager.h"

#include "engine/data/Fields.h"
#include "engine/ui/Slider.h"
#include "engine/ui/UiText.h"
#include "scenes/transition/TransitionManager.h"

namespace brindlow {

COMPONENT(TransitionSphereManager, FIELD(transitionManager_), FIELD(innerButton_).Required(),
          FIELD(outerButton_).Required(), FIELD(radiusText_).Required(), FIELD(innerSlider_).Required(),
          FIELD(outerSlider_).Required(), METHOD(InnerSliderSelected), METHOD(OuterSliderSelected),
          METHOD(OnInnerSliderValueChanged), METHOD(OnOuterSliderValueChanged))

void TransitionSphereManager::OnWake() {
  Instance = this;
  ApplyRadii();
}

void TransitionSphereManager::Edit(Sphere sphere) {
  currentEditingSphere_ = sphere;
  const bool isInner = sphere == Sphere::Inner;
  innerSlider_->Owner().SetActive(isInner);
  outerSlider_->Owner().SetActive(!isInner);
  // The sphere being edited loses its button, and the other's button stays as the way to switch.
  innerButton_->SetActive(!isInner);
  outerButton_->SetActive(isInner);
  UpdateText();
}

void TransitionSphereManager::OnInnerSliderValueChanged() {
  radii_.SetInner(innerSlider_->Value());
  ApplyRadii();
}

void TransitionSphereManager::OnOuterSliderValueChanged() {
  radii_.SetOuter(outerSlider_->Value());
  ApplyRadii();
}

void TransitionSphereManager::ApplyRadii() {
  // Both are written, the hidden one too, because a radius that passes the other moves it: outer
  // value 50 with the inner at 10 m leaves both at 5 m.
  innerSlider_->SetValueQuietly(radii_.inner * TransitionRadii::SLIDER_INCREMENT);
  outerSlider_->SetValueQuietly(radii_.outer * TransitionRadii::SLIDER_INCREMENT);
  UpdateText();
  if (transitionManager_) transitionManager_->UpdateSpheres(radii_.inner, radii_.outer);
}

void TransitionSphereManager::UpdateText() {
  const bool isInner = currentEditingSphere_ == Sphere::Inner;
  radiusText_->SetText(fmt::format("{} Radius: {}m", isInner ? "Inner" : "Outer",
                                   TransitionRadii::RadiusToString(isInner ? radii_.inner : radii_.outer)));
}

}  // namespace brindlow
