/*
 * Keeps whole step counts in the linked slider and converts them to real values on reading. With
 * the defaults of minimum 0, step 0.25 and 5 increments, the slider runs from 0 to 5, and position
 * 3 means 0.75.
 */
#include "ui/widgets/DiscreteIncrementSlider.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"

using namespace engine;

namespace brindlow {

COMPONENT(DiscreteIncrementSlider, FIELD(minValue_), FIELD(incrementSize_), FIELD(numberOfIncrements_),
          FIELD(IncrementSliderValueChanged))

void DiscreteIncrementSlider::OnWake() {
  Initialise();
}

void DiscreteIncrementSlider::Initialise() {
  // The reference doubles as the initialised flag. It lets other objects call in before OnWake and
  // prevents a second subscription to Changed.
  if (linkedSlider_) return;
  linkedSlider_ = Owner().Get<Slider>();
  linkedSlider_->Changed.Add(this, &DiscreteIncrementSlider::SliderChanged);
  ApplySliderSettings();
}

void DiscreteIncrementSlider::ApplySliderSettings() {
  linkedSlider_->SetWholeNumbers(true);
  linkedSlider_->SetLimits(0, static_cast<float>(numberOfIncrements_));
}

// The raw argument is a step count, so it is not passed on; listeners read Value() instead.
void DiscreteIncrementSlider::SliderChanged(float) {
  IncrementSliderValueChanged();
}

float DiscreteIncrementSlider::Value() {
  Initialise();
  return ConvertSliderValueToDiscreteValue(linkedSlider_->Value());
}

// Step size and count stay, so the maximum moves too: with the defaults, a minimum of 1 changes
// the range from 0–1.25 to 1–2.25.
void DiscreteIncrementSlider::SetMinValue(float value) {
  SetDiscreteSliderValues(value, incrementSize_, numberOfIncrements_);
}

void DiscreteIncrementSlider::SetDiscreteSliderValues(float minValue, float incrementSize, int numberOfIncrements) {
  minValue_ = minValue;
  incrementSize_ = incrementSize;
  numberOfIncrements_ = numberOfIncrements;
  Initialise();
  // Initialise applies the settings only on its first run, so a slider that is already linked
  // needs this call.
  ApplySliderSettings();
}

void DiscreteIncrementSlider::SetValueToNearestPossibleIncrement(float value, bool withNotify) {
  Initialise();
  const auto nearest = static_cast<float>(RoundToInt(std::clamp(value, minValue_, MaxValue()) / incrementSize_));
  const float step = (nearest * incrementSize_ - minValue_) / incrementSize_;
  if (withNotify)
    linkedSlider_->SetValue(step);
  else
    linkedSlider_->SetValueQuietly(step);
}

}  // namespace brindlow
