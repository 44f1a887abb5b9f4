#pragma once

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"

namespace engine {
class Slider;
class UiText;
}  // namespace engine

namespace brindlow {

// A labelled slider, below this object, for a length in the current unit. It counts tens of millimetres, or inches.
class CustomValueInput : public engine::Component {
  RECORD(CustomValueInput);

 public:
  static int LengthAt(float sliderValue);  // in millimetres or inches
  static const char* UnitSuffix();

  int Value() const { return value_; }
  void SetValue(int value) { value_ = value; }
  engine::Slider& Slider() const;
  void SliderValueChanged(float value);
  void Refresh();  // after the unit has changed

 private:
  engine::Ref<engine::UiText> valueText_;
  int value_ = 0;
};

}  // namespace brindlow
