#pragma once

#include "engine/ui/SlideControl.h"

namespace engine {

// Shows which part of something is seen, and moves it. The handle fills its part of its parent. The value
// is 0..1; of an upright one, 1 is the top.
class ScrollBar : public SlideControl {
  RECORD(ScrollBar);

 public:
  ScrollBar() : SlideControl(SlideDirection::BottomToTop, 1) {}

  void SetValueQuietly(float value) override;
  float Size() const { return size_; }  // the part that is seen, 0..1
  void SetSize(float size);

 protected:
  void SetFraction(float fraction) override { SetValue(fraction); }
  float HandlePart() const override;
  void ShowValue() override;

 private:
  float size_ = 1;
};

}  // namespace engine
