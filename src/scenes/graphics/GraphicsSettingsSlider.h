#pragma once

#include "scenes/graphics/GraphicsSettingsControl.h"
#include "ui/widgets/DiscreteIncrementSlider.h"

namespace brindlow {

// An option with a number that moves in steps.
class GraphicsSettingsSlider : public GraphicsSettingsControl {
  RECORD(GraphicsSettingsSlider);

 public:
  engine::Event<GraphicsOption, float> OnValueChanged;

  Definition::Type ControlType() const override { return Definition::Type::Slider; }
  void SetUI(const Definition& definition, GraphicsSettingsPresetHelper& helper) override;
  void SetSliderValue(float value);  // to the nearest step; raises nothing
  void SetTextValue(const std::string& text) { sliderText_->SetText(text); }

 private:
  void OnSliderValueChanged() { OnValueChanged(ControlOptionType(), discreteIncrementSlider_->Value()); }

  engine::Ref<DiscreteIncrementSlider> discreteIncrementSlider_;
  engine::Ref<engine::UiText> sliderText_;
};

}  // namespace brindlow
