/*
 * Turns handle movements into a minimum and a maximum that may run through 0. The handles
 * themselves stay in ascending order, and colorsInversed_ alone tells which of them is the
 * minimum.
 */
#include "manipulation/constraints/TwoHandleSliderRotConstraints.h"

#include "engine/data/Fields.h"

namespace brindlow {

COMPONENT(TwoHandleSliderRotConstraints, BASE(TwoHandleSlider), FIELD(leftSideImage_).Required(),
          FIELD(middleImage_).Required(), FIELD(rightSideImage_).Required(), METHOD(InverseColors))

// A handle can push the other one. Report both then, or the other limit would keep its old value and invert the range.
void TwoHandleSliderRotConstraints::OnMinHandleSlide() {
  // Read before the base class moves anything, to notice a push afterwards.
  const float upper = MaxSliderValue();
  TwoHandleSlider::OnMinHandleSlide();
  (colorsInversed_ ? MaximumSet : MinimumSet)(MinSliderValue());
  // With handles at 40 and 90, sliding the lower one to 120 reports 120 for both limits.
  if (MinSliderValue() > upper) (colorsInversed_ ? MinimumSet : MaximumSet)(MinSliderValue());
}

void TwoHandleSliderRotConstraints::OnMaxHandleSlide() {
  const float lower = MinSliderValue();
  TwoHandleSlider::OnMaxHandleSlide();
  (colorsInversed_ ? MinimumSet : MaximumSet)(MaxSliderValue());
  if (MaxSliderValue() < lower) (colorsInversed_ ? MaximumSet : MinimumSet)(MaxSliderValue());
}

// A range from 350 to 10 puts the handles at 10 and 350 and sets the inversed state.
void TwoHandleSliderRotConstraints::UpdateWithLimits(float minValue, float maxValue) {
  SetMinSliderValue(std::min(minValue, maxValue));
  SetMaxSliderValue(std::max(minValue, maxValue));
  SetColorsInversed(minValue > maxValue);
}

void TwoHandleSliderRotConstraints::SetColorsInversed(bool inverse) {
  colorsInversed_ = inverse;
  const auto tone = [](bool isAllowed) { return isAllowed ? engine::Tone::Accent : engine::Tone::Well; };
  leftSideImage_->SetTone(tone(inverse));
  rightSideImage_->SetTone(tone(inverse));
  middleImage_->SetTone(tone(!inverse));
}

void TwoHandleSliderRotConstraints::InverseColors() {
  SetColorsInversed(!colorsInversed_);
  const float lower = MinSliderValue(), upper = MaxSliderValue();
  // The handles stay where they are and only swap roles: 30 to 90 becomes 90 to 30.
  MinimumSet(colorsInversed_ ? upper : lower);
  MaximumSet(colorsInversed_ ? lower : upper);
}

}  // namespace brindlow
