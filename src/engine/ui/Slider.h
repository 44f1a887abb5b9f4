#pragma once

#include "engine/ui/Selectable.h"

namespace engine {

enum class SlideDirection : uint8_t { LeftToRight, RightToLeft, BottomToTop, TopToBottom };
ENUM_NAMES(SlideDirection, LeftToRight, RightToLeft, BottomToTop, TopToBottom)

// A value that is dragged along a track. The handle and the filled part move in their parents'
// rectangles; both are optional.
class Slider : public Selectable, public IDragHandler {
  RECORD(Slider);

 public:
  Event<float> Changed;

  float Value() const { return value_; }
  void SetValue(float value);         // kept within the limits; raises Changed if it changes
  void SetValueQuietly(float value);  // never does
  float Minimum() const { return minimum_; }
  float Maximum() const { return maximum_; }
  // These keep the value within what is allowed, and raise nothing.
  void SetLimits(float minimum, float maximum);
  void SetWholeNumbers(bool whole);
  float Fraction() const;  // 0..1 of the way from the minimum to the maximum
  void SetFraction(float fraction) { SetValue(minimum_ + (maximum_ - minimum_) * fraction); }

  SlideDirection Direction() const { return direction_; }
  void SetParts(RectTransform* handle, RectTransform* filled, SlideDirection direction = SlideDirection::LeftToRight);
  RectTransform* Handle() const { return handle_; }

  void OnPointerDown(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  bool HasDragThreshold() const override { return false; }

 protected:
  void OnEnable() override;

 private:
  float Allowed(float value) const;
  void ShowValue();
  Ref<RectTransform> handle_;
  Ref<RectTransform> filled_;
  SlideDirection direction_ = SlideDirection::LeftToRight;
  float minimum_ = 0;
  float maximum_ = 1;
  bool wholeNumbers_ = false;
  float value_ = 0;
  float grip_ = 0;  // from the handle's centre to where it was gripped
};

}  // namespace engine
