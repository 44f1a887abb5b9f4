#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "scenes/transition/TransitionRadii.h"

namespace engine {
class Slider;
class UiText;
}  // namespace engine

namespace brindlow {

class TransitionManager;

// A smaller control of room transition's radii, which shows one of them at a time.
// In no scene yet.
class TransitionSphereManager : public engine::Component {
  RECORD(TransitionSphereManager);

 public:
  enum class Sphere { Inner, Outer };
  static inline engine::Ref<TransitionSphereManager> Instance;

  float InnerSphereRadius() const { return radii_.inner; }
  float OuterSphereRadius() const { return radii_.outer; }
  void InnerSliderSelected() { Edit(Sphere::Inner); }
  void OuterSliderSelected() { Edit(Sphere::Outer); }
  void OnInnerSliderValueChanged();
  void OnOuterSliderValueChanged();

 protected:
  void OnWake() override;

 private:
  void Edit(Sphere sphere);
  void ApplyRadii();
  void UpdateText();

  engine::Ref<TransitionManager> transitionManager_;
  engine::Ref<engine::SceneObject> innerButton_, outerButton_;
  engine::Ref<engine::UiText> radiusText_;
  engine::Ref<engine::Slider> innerSlider_, outerSlider_;
  TransitionRadii radii_;
  Sphere currentEditingSphere_ = Sphere::Inner;
};

}  // namespace brindlow
