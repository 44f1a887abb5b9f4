/*
 * Sets up a stepped slider from its definition and passes its changes on with the option. The text
 * beside it is set separately through SetTextValue.
 */
#include "scenes/graphics/GraphicsSettingsSlider.h"

#include "engine/data/Fields.h"

using namespace engine;

namespace brindlow {

COMPONENT(GraphicsSettingsSlider, BASE(GraphicsSettingsControl), FIELD(discreteIncrementSlider_).Required(),
          FIELD(sliderText_).Required())

void GraphicsSettingsSlider::SetUI(const Definition& definition, GraphicsSettingsPresetHelper& helper) {
  GraphicsSettingsControl::SetUI(definition, helper);
  const auto& slider = dynamic_cast<const GraphicsSettingsInterfaceControlSlider&>(definition);
  // The steps are set before the handler is added, so on first setup this cannot raise the
  // control's own event.
  discreteIncrementSlider_->SetDiscreteSliderValues(slider.MinValue, slider.IncrementSize, slider.NumberOfIncrements);
  discreteIncrementSlider_->IncrementSliderValueChanged.Add(this, &GraphicsSettingsSlider::OnSliderValueChanged);
}

void GraphicsSettingsSlider::SetSliderValue(float value) {
  discreteIncrementSlider_->SetValueToNearestPossibleIncrement(value, false);
}

}  // namespace brindlow
