#pragma once

#include "engine/ui/Selectable.h"

namespace engine {

enum class SlideDirection : uint8_t { LeftToRight, RightToLeft, BottomToTop, TopToBottom };
ENUM_NAMES(SlideDirection, LeftToRight, RightToLeft, BottomToTop, TopToBottom)

// A value that is dragged along a track, the parent of its handle: the base of sliders and scroll bars.
class SlideControl : public Selectable, public IDragHandler {
  RECORD(SlideControl);

 public:
  Event<float> Changed;

  float Value() const { return value_; }
  void SetValue(float value);                     // kept within its limits; raises Changed if it changes
  virtual void SetValueQuietly(float value) = 0;  // never does
  RectTransform* Handle() const { return handle_; }

  void OnPointerDown(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  bool HasDragThreshold() const override { return false; }

 protected:
  SlideControl(SlideDirection direction, float value) : direction_(direction), value_(value) {}
  void OnEnable() override;
  virtual void SetFraction(float fraction) = 0;   // 0..1 of the way along the track
  virtual float HandlePart() const { return 0; }  // the handle's length as a fraction of the track
  virtual void ShowValue() = 0;
  int AlongAxis() const { return direction_ < SlideDirection::BottomToTop ? 0 : 1; }
  bool IsBackwards() const {
    return direction_ == SlideDirection::RightToLeft || direction_ == SlideDirection::TopToBottom;
  }
  // Makes the part fill its parent from one fraction of the way to another.
  void Stretch(RectTransform* part, float from, float to) const;

  Ref<RectTransform> handle_;
  SlideDirection direction_;
  float value_;

 private:
  float grip_ = 0;  // from the handle's centre to where it was gripped
};

}  // namespace engine
