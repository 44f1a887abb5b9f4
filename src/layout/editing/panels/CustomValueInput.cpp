/*
 * Turns a slider's position into a whole length in the current unit and writes it, with its
 * suffix, into the label. Refresh runs the same conversion again without the slider having moved.
 */
#include "layout/editing/panels/CustomValueInput.h"

#include <fmt/format.h>

#include "engine/data/Fields.h"
#include "engine/ui/Slider.h"
#include "engine/ui/UiText.h"
#include "layoutmodel/ProductionLayoutConfiguration.h"

namespace brindlow {

COMPONENT(CustomValueInput, FIELD(valueText_).Required(), METHOD(SliderValueChanged))

int CustomValueInput::LengthAt(float sliderValue) {
  // The fraction is dropped before scaling: 12.7 gives 120 mm, not 127, or 12 inches.
  return static_cast<int>(sliderValue) * (ProductionLayoutConfiguration::IsInches() ? 1 : 10);
}

const char* CustomValueInput::UnitSuffix() {
  return ProductionLayoutConfiguration::IsInches() ? "\"" : "mm";
}

engine::Slider& CustomValueInput::Slider() const {
  // Inactive objects are searched too, so the slider can be read while its panel is closed.
  return *Owner().GetBelow<engine::Slider>(engine::Reach::InactiveToo);
}

void CustomValueInput::SliderValueChanged(float value) {
  value_ = LengthAt(value);
  valueText_->SetText(fmt::format("{}{}", value_, UnitSuffix()));
}

void CustomValueInput::Refresh() {
  SliderValueChanged(Slider().Value());
}

}  // namespace brindlow
