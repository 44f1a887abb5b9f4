#pragma once

#include "engine/core/Event.h"
#include "engine/ui/UiImage.h"
#include "ui/widgets/TwoHandleSlider.h"

namespace brindlow {

// The rotation range of one axis. When it is inversed the range runs through 0: what lies outside the handles is
// allowed, and the lower handle is the maximum.
class TwoHandleSliderRotConstraints : public TwoHandleSlider {
  RECORD(TwoHandleSliderRotConstraints);

 public:
  engine::Event<float> MinimumSet, MaximumSet;  // by the user

  void OnMinHandleSlide() override;
  void OnMaxHandleSlide() override;
  void UpdateWithLimits(float minValue, float maxValue);  // raises nothing
  void SetColorsInversed(bool inverse);
  void InverseColors();  // takes the other arc of the circle

 private:
  engine::Ref<engine::UiImage> leftSideImage_, middleImage_, rightSideImage_;
  bool colorsInversed_ = false;
};

}  // namespace brindlow
