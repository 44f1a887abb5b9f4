/*
 * Converts colours between RGB and hue, saturation and brightness, and lets a user choose one by
 * dragging. The picker holds the choice, and the areas below it keep none of their own. A drag
 * writes to the picker, which marks both areas for redrawing, colours the sample and raises
 * Changed if the colour differs. When drawn, the areas read the choice back from the picker.
 */
#include "engine/ui/ColorPicker.h"

#include "engine/data/Fields.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiPainter.h"

namespace engine {

COMPONENT(ColorPicker, FIELD(shades_), FIELD(hues_), FIELD(sample_), FIELD(hueSaturationValue_), FIELD(alpha_),
          FIELD(Changed))
COMPONENT(ColorArea, BASE(UiGraphic), FIELD(showsHues_))

Color FromHueSaturationValue(Vec3 hsv, float alpha) {
  // The three channels follow the same wave over the six sixths of the hue, shifted against each
  // other. For hue 0, red has k = 5, the minimum is -1, and it keeps the full brightness; green
  // has k = 3 and blue k = 1, so both drop to brightness * (1 - saturation).
  auto part = [&](float shift) {
    const float k = std::fmod(shift + hsv.x * 6, 6.0f);
    return hsv.z - hsv.z * hsv.y * std::max(0.0f, std::min({k, 4 - k, 1.0f}));
  };
  return {part(5), part(3), part(1), alpha};
}

Vec3 ToHueSaturationValue(const Color& color) {
  const float high = std::max({color.r, color.g, color.b}), low = std::min({color.r, color.g, color.b});
  const float range = high - low;
  // Greys and black have no range to divide by. They get hue 0, which SetColorQuietly doesn't take
  // over.
  if (range <= 0) return {0, 0, high};
  const float hue = high == color.r   ? (color.g - color.b) / range
                    : high == color.g ? 2 + (color.b - color.r) / range
                                      : 4 + (color.r - color.g) / range;
  // Reds that lean to blue come out negative and wrap around: (1, 0, 0.5) gives -0.5, which
  // becomes 0.917.
  return {hue < 0 ? hue / 6 + 1 : hue / 6, range / high, high};
}

Color ColorPicker::Color() const {
  return FromHueSaturationValue(hueSaturationValue_, alpha_);
}

void ColorPicker::SetColor(const engine::Color& color) {
  const engine::Color before = Color();
  SetColorQuietly(color);
  // Compared after ToColor32, so that tiny differences from the way through hue and back don't
  // count as a change.
  if (ToColor32(before) != ToColor32(Color())) Changed(Color());
}

void ColorPicker::SetColorQuietly(const engine::Color& color) {
  const Vec3 hsv = ToHueSaturationValue(color);
  // Grey says nothing about the hue, and black nothing about the saturation either, so the old
  // ones stay. Otherwise the marks would jump when a colour passes through black.
  hueSaturationValue_ = {hsv.y > 0 ? hsv.x : hueSaturationValue_.x, hsv.z > 0 ? hsv.y : hueSaturationValue_.y, hsv.z};
  alpha_ = color.a;
  Show();
}

void ColorPicker::SetHueSaturationValue(Vec3 hsv) {
  const engine::Color before = Color();
  hueSaturationValue_ = glm::clamp(hsv, Vec3(0), Vec3(0.9999f, 1, 1));
  Show();
  // A new hue for a grey is stored and moves the mark, but raises nothing, because the resulting
  // colour is the same.
  if (Color() != before) Changed(Color());
}

void ColorPicker::Show() {
  if (shades_) shades_->MarkChanged();
  if (hues_) hues_->MarkChanged();
  if (sample_) sample_->SetColor(Color());
}

void ColorPicker::OnEnable() {
  Show();
}

void ColorArea::OnDrag(const PointerEvent& event) {
  auto* picker = Owner().GetInParents<ColorPicker>();
  const Rect room = Rectangle().LocalRect();
  if (!picker || !event.canvas || !CanvasGroup::AllowsInteraction(Owner())) return;
  // Clamped, so a drag beyond the edge stays at the edge: 250 in a room 200 wide gives 1. The size
  // is at least 1 to avoid dividing by zero.
  const Vec2 at = glm::clamp((event.PointIn(Owner()) - room.min) / glm::max(room.Size(), Vec2(1)), Vec2(0), Vec2(1));
  const Vec3 hsv = picker->HueSaturationValue();
  picker->SetHueSaturationValue(showsHues_ ? Vec3(at.x, hsv.y, hsv.z) : Vec3(hsv.x, at));
}

void ColorArea::Draw(UiPainter& painter, const Rect& rect) {
  const auto* picker = Owner().GetInParents<ColorPicker>(Reach::InactiveToo);
  const Vec3 hsv = picker ? picker->HueSaturationValue() : Vec3(0, 0, 1);
  constexpr int kPieces = 6;
  if (showsHues_) {
    // Between two sixths of the hue just one channel changes, and it does so linearly, so six
    // plain gradients show the bar exactly.
    for (int i = 0; i < kPieces; ++i) {
      const float from = static_cast<float>(i) / kPieces, to = static_cast<float>(i + 1) / kPieces;
      const engine::Color a = FromHueSaturationValue({from, 1, 1}), b = FromHueSaturationValue({to, 1, 1});
      painter.Gradient(
          {{glm::mix(rect.min.x, rect.max.x, from), rect.min.y}, {glm::mix(rect.min.x, rect.max.x, to), rect.max.y}},
          {a, a, b, b});
    }
  } else {
    const engine::Color full = FromHueSaturationValue({hsv.x, 1, 1}), white{1, 1, 1, 1}, black{0, 0, 0, 1},
                        none{0, 0, 0, 0};
    // Saturation grows from left to right; the black laid over it fades out towards the top, where
    // brightness is 1. OnDrag reads the position along the same axes.
    painter.Gradient(rect, {white, white, full, full});
    painter.Gradient(rect, {black, none, none, black});
  }
  const Vec2 at = rect.min + rect.Size() * (showsHues_ ? Vec2(hsv.x, 0.5f) : Vec2(hsv.y, hsv.z));
  const engine::Color shown = FromHueSaturationValue(showsHues_ ? Vec3(hsv.x, 1, 1) : hsv);
  constexpr float kMark = 16;
  painter.Box({at - (kMark + 2), at + (kMark + 2)}, {.fill = {0, 0, 0, 0.35f}, .radius = kMark + 2});
  painter.Box({at - kMark, at + kMark}, {.fill = shown, .radius = kMark, .border = 4, .borderColor = {1, 1, 1, 1}});
}

}  // namespace engine
