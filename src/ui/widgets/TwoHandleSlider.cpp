/*
 * Turns two sliders into one range with a lower and an upper value. Moving a handle pushes the
 * other slider if they would cross, then OnSlide reads both into minValue_ and maxValue_ and
 * updates the labels and the middle region. The setters go the other way, from value to slider,
 * and do so quietly; they don't push the other handle.
 */
#include "ui/widgets/TwoHandleSlider.h"

#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/UiText.h"
#include "ui/widgets/ValueFormat.h"

using namespace engine;

namespace brindlow {

COMPONENT(TwoHandleSlider, FIELD(sliderMin_).Required(), FIELD(sliderMax_).Required(), FIELD(valueRange_),
          FIELD(minValue_), FIELD(maxValue_), FIELD(sliderMaxBackground_).Required(), FIELD(minValueLabel_),
          FIELD(minValueLabelPanel_), FIELD(maxValueLabel_), FIELD(maxValueLabelPanel_), FIELD(minLabelFormatString_),
          FIELD(maxLabelFormatString_), FIELD(castValuesToInt_), FIELD(midRegionLabel_).Required(),
          FIELD(midRegionLabelRect_).Required(), METHOD(OnMinHandleSlide), METHOD(OnMaxHandleSlide), METHOD(OnSlide))
COMPONENT(SliderHandleDragBehaviour, FIELD(BeginDragCallback), FIELD(EndDragCallback))

void TwoHandleSlider::OnStart() {
  BringToFront(true);
  // Takes the values from the sliders, replacing those stored in the fields.
  OnSlide();
}

void TwoHandleSlider::BringToFront(bool minimum) {
  if (minValueLabelPanel_) minValueLabelPanel_->SetOrder(minimum ? 2 : 1);
  if (maxValueLabelPanel_) maxValueLabelPanel_->SetOrder(minimum ? 1 : 2);
}

void TwoHandleSlider::SetMinSliderValue(float value) {
  minValue_ = value;
  sliderMin_->SetValueQuietly(Fraction(value));
  UpdateLabel(minValueLabel_, minLabelFormatString_, minValue_);
}

void TwoHandleSlider::SetMaxSliderValue(float value) {
  maxValue_ = value;
  // In a range of 0 to 100, a value of 80 puts this reversed slider at 0.2.
  sliderMax_->SetValueQuietly(1 - Fraction(value));
  UpdateLabel(maxValueLabel_, maxLabelFormatString_, maxValue_);
}

void TwoHandleSlider::UpdateBothLabels() {
  UpdateLabel(minValueLabel_, minLabelFormatString_, minValue_);
  UpdateLabel(maxValueLabel_, maxLabelFormatString_, maxValue_);
}

void TwoHandleSlider::UpdateLabel(UiText* label, const std::string& format, float value) {
  if (label) label->SetText(FormatValue(format, castValuesToInt_ ? std::trunc(value) : value));
  UpdateMidRegion();
}

void TwoHandleSlider::UpdateMidRegion() {
  const float width = midRegionLabelRect_->Size().x;
  const float lower = width * Fraction(minValue_), upper = width - width * Fraction(maxValue_);
  // With a width of 200, a range of 0 to 100 and values of 20 and 70, lower is 40, upper is 60 and
  // middle is 100; the background then spans 110 from the right.
  const float middle = width - (lower + upper);
  midRegionLabel_->Rectangle().SetInset(Edge::Left, lower, middle);
  sliderMaxBackground_->SetInset(Edge::Right, 0, upper + middle * 0.5f);
}

void TwoHandleSlider::OnSlide() {
  const float length = valueRange_.y - valueRange_.x;
  minValue_ = valueRange_.x + length * Clamp01(sliderMin_->Value());
  maxValue_ = valueRange_.x + length * Clamp01(1 - sliderMax_->Value());
  UpdateBothLabels();
}

void TwoHandleSlider::OnMinHandleSlide() {
  BringToFront(true);
  sliderMax_->SetValueQuietly(std::clamp(sliderMax_->Value(), 0.0f, 1 - sliderMin_->Value()));
  OnSlide();
}

void TwoHandleSlider::OnMaxHandleSlide() {
  BringToFront(false);
  const float least = sliderMin_->Minimum();
  // The inner max keeps the upper bound from falling below the lower one, which std::clamp doesn't
  // allow.
  sliderMin_->SetValueQuietly(std::clamp(sliderMin_->Value(), least, std::max(least, 1 - sliderMax_->Value())));
  OnSlide();
}

}  // namespace brindlow
