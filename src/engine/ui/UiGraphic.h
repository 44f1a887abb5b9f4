#pragma once

#include "engine/ui/RectTransform.h"
#include "engine/ui/Theme.h"

namespace engine {

class Canvas;
class UiPainter;

// Something drawn on a canvas, in its object's rectangle: UiImage, UiTexture, UiText.
class UiGraphic : public Component {
  RECORD(UiGraphic);

 public:
  using Requires = Companions<RectTransform>;

  // The colour, or the theme's for the tone when one is chosen. Setting a colour ends the tone.
  engine::Color Color() const { return tone_ == Tone::None ? color_ : Theme::Get().Color(tone_); }
  void SetColor(const engine::Color& color);
  void SetTone(engine::Tone tone);

  // Whether rays meet it; they pass through to what lies behind otherwise.
  bool TakesPointer() const { return takesPointer_; }
  void SetTakesPointer(bool takes);

  // What the colour is multiplied with, changed over `seconds` of real time. 0 changes it at once.
  void CrossFadeColor(const engine::Color& to, float seconds);
  void CrossFadeAlpha(float to, float seconds);
  const engine::Color& Fade() const { return fade_; }
  void SetFade(const engine::Color& fade);

  RectTransform& Rectangle() const { return *Owner().Get<RectTransform>(); }

  // Shows a change of look in the next frame. Main thread.
  void MarkChanged();

  virtual void Draw(UiPainter& painter, const Rect& rect) = 0;

 protected:
  UiGraphic() = default;
  explicit UiGraphic(engine::Tone tone) : tone_(tone) {}
  void OnEnable() override;
  void OnDisable() override;

  bool takesPointer_ = true;

 private:
  friend class Canvas;
  engine::Color color_{1, 1, 1, 1};
  engine::Tone tone_ = Tone::None;
  engine::Color fade_{1, 1, 1, 1};
  Ref<Canvas> canvas_;  // the root that has drawn it
  int item_ = -1;       // its place there
  bool changed_ = false;
};

}  // namespace engine
