/*
 * Keeps a number between two limits, optionally whole, and places the handle and the filled part
 * to match. Changes to the limits or to rounding pass the present value through SetValueQuietly
 * again.
 */
#include "engine/ui/Slider.h"

#include "engine/data/Fields.h"
#include "engine/math/Math.h"

namespace engine {

COMPONENT(Slider, BASE(SlideControl), FIELD(filled_), FIELD(minimum_), FIELD(maximum_), FIELD(wholeNumbers_))

void Slider::SetValueQuietly(float value) {
  // NaN would get past the limits and into the anchors, so the old value stays.
  if (std::isnan(value)) return;
  value_ = std::max(std::min(value, maximum_), minimum_);
  if (wholeNumbers_) value_ = std::nearbyint(value_);
  ShowValue();
}

void Slider::SetLimits(float minimum, float maximum) {
  minimum_ = minimum;
  maximum_ = maximum;
  SetValueQuietly(value_);
}

void Slider::SetWholeNumbers(bool whole) {
  wholeNumbers_ = whole;
  SetValueQuietly(value_);
}

void Slider::ShowValue() {
  // Equal limits would divide by zero; they show as the start.
  const float fraction = maximum_ > minimum_ ? Clamp01((value_ - minimum_) / (maximum_ - minimum_)) : 0;
  Stretch(handle_, fraction, fraction);
  Stretch(filled_, 0, fraction);
}

}  // namespace engine
