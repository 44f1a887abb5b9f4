#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "engine/ui/PointerEvent.h"
#include "engine/ui/Slider.h"

namespace engine {
class Canvas;
class UiText;
}  // namespace engine

namespace brindlow {

// A range: two sliders over each other whose handles push, but never cross. The upper one runs backwards.
class TwoHandleSlider : public engine::Component {
  RECORD(TwoHandleSlider);

 public:
  float MinSliderValue() const { return minValue_; }  // in the units of the range
  void SetMinSliderValue(float value);
  float MaxSliderValue() const { return maxValue_; }
  void SetMaxSliderValue(float value);
  virtual void UpdateBothLabels();

  // The sliders.
  virtual void OnMinHandleSlide();
  virtual void OnMaxHandleSlide();
  void OnSlide();

 protected:
  void OnStart() override;
  float Fraction(float value) const { return (value - valueRange_.x) / (valueRange_.y - valueRange_.x); }

  engine::Ref<engine::Slider> sliderMin_, sliderMax_;  // both 0..1
  engine::Vec2 valueRange_{0, 1e8f};

 private:
  void BringToFront(bool minimum);
  void UpdateLabel(engine::UiText* label, const std::string& format, float value);
  void UpdateMidRegion();

  float minValue_ = 0;
  float maxValue_ = 0;
  engine::Ref<engine::RectTransform> sliderMaxBackground_;
  engine::Ref<engine::UiText> minValueLabel_, maxValueLabel_;
  engine::Ref<engine::Canvas> minValueLabelPanel_, maxValueLabelPanel_;
  std::string minLabelFormatString_ = "{0:N0}MB", maxLabelFormatString_ = "{0:N0}MB";
  bool castValuesToInt_ = true;
  engine::Ref<engine::UiText> midRegionLabel_;
  engine::Ref<engine::RectTransform> midRegionLabelRect_;  // as long as the whole range
};

// Raises events when a drag of its handle begins and ends.
// In no scene yet.
class SliderHandleDragBehaviour : public engine::Component, public engine::IDragHandler {
  RECORD(SliderHandleDragBehaviour);

 public:
  engine::Event<> BeginDragCallback, EndDragCallback;

  void OnBeginDrag(const engine::PointerEvent&) override { BeginDragCallback(); }
  void OnEndDrag(const engine::PointerEvent&) override { EndDragCallback(); }
  bool HasDragThreshold() const override { return false; }
};

}  // namespace brindlow
