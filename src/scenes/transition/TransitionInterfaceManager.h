#pragma once

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "scenes/transition/TransitionRadii.h"

namespace engine {
class Slider;
class UiText;
}  // namespace engine

namespace brindlow {

class InteractionMenuToggle;
class TransitionManager;

// The menu's controls of room transition: its toggle, and a slider for each radius. Lives for the whole run.
class TransitionInterfaceManager : public engine::Component {
  RECORD(TransitionInterfaceManager);

 public:
  static inline engine::Ref<TransitionInterfaceManager> Instance;

  void Initialise();  // once, by the menu's row
  bool TransitioningActive() const { return transitioningActive_; }
  void SetAvailableState(bool isAvailable);  // shows or hides the toggle
  void SetToggleIsOnState(bool isOn);
  void OnTransitionModeChangedOverride(bool isOn) { SetToggleIsOnState(isOn); }

  void SetLinkedTransitionManager(TransitionManager* manager);  // also resets the radii
  void ClearLinkedTransitionManager() { transitionManager_ = nullptr; }
  void SetInnerOuterLimits(float outerLimit);  // only ever raises it
  void ResetInnerOuterLimits();                // and the radii, for a new model

  void OnTransitioningModeToggleValueChanged(bool isOn);
  void OnInnerRadiusSliderValueChanged(float value);
  void OnOuterRadiusSliderValueChanged(float value);
  void OnRadiusSliderHandleReleased();

 protected:
  // While the sliders are shown, the toggle's tooltip would cover them.
  void OnEnable() override;
  void OnDisable() override;

 private:
  static constexpr float kInitialOuterLimit = 20;
  void SetOuterLimit(float metres);
  void ApplyRadii();
  void UpdateSliders();
  void UpdateTextLabels();

  engine::Ref<InteractionMenuToggle> transitionClippingToggle_;
  engine::Ref<engine::Slider> innerRadiusSlider_, outerRadiusSlider_;
  engine::Ref<engine::UiText> innerRadiusText_, outerRadiusText_;
  engine::Ref<TransitionManager> transitionManager_;
  TransitionRadii radii_;
  float currentOuterLimit_ = kInitialOuterLimit;
  bool transitioningActive_ = false;
  bool hasInitialised_ = false;
};

}  // namespace brindlow
