#pragma once

#include "engine/ui/Slider.h"

namespace engine {

// Shows which part of something is seen, and moves it. The handle fills its part of its parent.
class ScrollBar : public Selectable, public IDragHandler {
  RECORD(ScrollBar);

 public:
  Event<float> Changed;

  float Value() const { return value_; }  // 0..1; of an upright one, 1 is the top
  void SetValue(float value);
  void SetValueQuietly(float value);
  float Size() const { return size_; }  // the part that is seen, 0..1
  void SetSize(float size);
  void SetHandle(RectTransform* handle, SlideDirection direction);

  void OnPointerDown(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  bool HasDragThreshold() const override { return false; }

 protected:
  void OnEnable() override;

 private:
  int AlongAxis() const { return direction_ < SlideDirection::BottomToTop ? 0 : 1; }
  bool IsBackwards() const {
    return direction_ == SlideDirection::RightToLeft || direction_ == SlideDirection::TopToBottom;
  }
  float HandlePart() const;
  void ShowValue();
  Ref<RectTransform> handle_;
  SlideDirection direction_ = SlideDirection::BottomToTop;
  float value_ = 1;
  float size_ = 1;
  float grip_ = 0;
};

}  // namespace engine
