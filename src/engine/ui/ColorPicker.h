#pragma once

#include "engine/ui/Selectable.h"

namespace engine {

class ColorArea;
class UiImage;

// A colour chosen by hue, saturation and brightness.
class ColorPicker : public Component {
  RECORD(ColorPicker);

 public:
  using Requires = Companions<RectTransform>;
  Event<engine::Color> Changed;

  engine::Color Color() const;
  void SetColor(const engine::Color& color);  // raises Changed if it changes
  void SetColorQuietly(const engine::Color& color);
  // Hue in [0, 1), saturation and brightness 0..1: kept apart, so that grey has a hue.
  Vec3 HueSaturationValue() const { return hueSaturationValue_; }
  void SetHueSaturationValue(Vec3 hsv);

 protected:
  void OnEnable() override;

 private:
  void Show();
  Ref<ColorArea> shades_;
  Ref<ColorArea> hues_;
  Ref<UiImage> sample_;
  Vec3 hueSaturationValue_{0, 0, 1};
  float alpha_ = 1;
};

// The field of shades or the bar of hues of the picker above it, with a mark that is dragged.
class ColorArea : public UiGraphic, public IPointerDownHandler, public IDragHandler {
  RECORD(ColorArea);

 public:
  void Draw(UiPainter& painter, const Rect& rect) override;
  void OnPointerDown(const PointerEvent& event) override { OnDrag(event); }
  void OnDrag(const PointerEvent& event) override;
  bool HasDragThreshold() const override { return false; }

 private:
  bool showsHues_ = false;
};

Color FromHueSaturationValue(Vec3 hsv, float alpha = 1);
Vec3 ToHueSaturationValue(const Color& color);

}  // namespace engine
