#pragma once

#include "engine/ui/SlideControl.h"

namespace engine {

// The handle and the filled part move in their parents' rectangles; both are optional.
class Slider : public SlideControl {
  RECORD(Slider);

 public:
  Slider() : SlideControl(SlideDirection::LeftToRight, 0) {}

  void SetValueQuietly(float value) override;
  float Minimum() const { return minimum_; }
  float Maximum() const { return maximum_; }
  // These keep the value within what is allowed, and raise nothing.
  void SetLimits(float minimum, float maximum);
  void SetWholeNumbers(bool whole);

 protected:
  void SetFraction(float fraction) override { SetValue(minimum_ + (maximum_ - minimum_) * fraction); }
  void ShowValue() override;

 private:
  Ref<RectTransform> filled_;
  float minimum_ = 0;
  float maximum_ = 1;
  bool wholeNumbers_ = false;
};

}  // namespace engine
