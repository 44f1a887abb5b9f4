#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/data/Record.h"
#include "engine/ui/Slider.h"

namespace brindlow {

// Lets the slider on its object move in steps of any size.
class DiscreteIncrementSlider : public engine::Component {
  RECORD(DiscreteIncrementSlider);

 public:
  using Requires = engine::Companions<engine::Slider>;
  engine::Event<> IncrementSliderValueChanged;

  void Initialise();  // once; every operation does it when needed

  float Value();
  float MinValue() const { return minValue_; }
  float MaxValue() const { return minValue_ + incrementSize_ * static_cast<float>(numberOfIncrements_); }
  float ConvertSliderValueToDiscreteValue(float sliderValue) const { return minValue_ + incrementSize_ * sliderValue; }
  void SetDiscreteSliderValues(float minValue, float incrementSize, int numberOfIncrements);
  void SetValueToNearestPossibleIncrement(float value, bool withNotify);

  // No caller yet.
  void SetMinValue(float value);

 protected:
  void OnWake() override;

 private:
  void ApplySliderSettings();
  void SliderChanged(float);

  float minValue_ = 0;
  float incrementSize_ = 0.25f;
  int numberOfIncrements_ = 5;
  engine::Ref<engine::Slider> linkedSlider_;
};

}  // namespace brindlow
