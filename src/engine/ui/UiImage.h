#pragma once

#include "engine/ui/Layout.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiGraphic.h"

namespace engine {

enum class ImageFill : uint8_t { Whole, FromLeft, FromRight, FromBottom, FromTop, Clockwise };
ENUM_NAMES(ImageFill, Whole, FromLeft, FromRight, FromBottom, FromTop, Clockwise)

// How round a box's corners are: by its own radius, as the theme has controls or panels, or fully.
enum class Corners : uint8_t { Own, Control, Panel, Round };
ENUM_NAMES(Corners, Own, Control, Panel, Round)

// A sprite, or without one a plain box that can have round corners, a border and a soft edge.
class UiImage : public UiGraphic, public ILayoutElement {
  RECORD(UiImage);

 public:
  const std::shared_ptr<engine::Sprite>& Sprite() const { return sprite_; }
  void SetSprite(std::shared_ptr<engine::Sprite> sprite);
  void SetRadius(float units);  // corners of its own
  // The part that is drawn, 0..1: progress bars and rings.
  float FillAmount() const { return fillAmount_; }
  void SetFillAmount(float amount);

  void Draw(UiPainter& painter, const Rect& rect) override;
  LayoutSize SizeAlong(Axis axis) const override;

 private:
  Rect Filled(const Rect& whole) const;
  float RadiusIn(const Rect& rect) const;
  std::shared_ptr<engine::Sprite> sprite_;
  bool keepsAspect_ = true;  // else the sprite is stretched; icons always keep it
  Corners corners_ = Corners::Own;
  float radius_ = 0;
  float border_ = 0;
  Tone borderTone_ = Tone::ControlEdge;
  float softness_ = 0;  // for shadows
  ImageFill fill_ = ImageFill::Whole;
  float fillAmount_ = 1;
};

// A texture as it is, such as a camera's picture or a video.
class UiTexture : public UiGraphic {
  RECORD(UiTexture);

 public:
  const std::shared_ptr<engine::Texture>& Texture() const { return texture_; }
  void SetTexture(std::shared_ptr<engine::Texture> texture);

  void Draw(UiPainter& painter, const Rect& rect) override;

 private:
  std::shared_ptr<engine::Texture> texture_;
};

}  // namespace engine
