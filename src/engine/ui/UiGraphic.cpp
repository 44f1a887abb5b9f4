/*
 * Holds the colour, tone and fade of a graphic and tells the canvas that has drawn it when one of
 * them changes. Setters compare with the old value first, so setting the same again marks nothing.
 * Cross fades run as animations of the user interface and write through SetFade, step by step.
 * What rays can meet, and whether the graphic is enabled, is reported as a change of the hierarchy
 * instead.
 */
#include "engine/ui/UiGraphic.h"

#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UserInterface.h"

namespace engine {
namespace {
constexpr int kFadeColor = 0;  // animation slots
constexpr int kFadeAlpha = 1;
}  // namespace

FIELDS(UiGraphic, FIELD(color_), FIELD(tone_), FIELD(takesPointer_))

void UiGraphic::SetColor(const engine::Color& color) {
  // While a tone is chosen it hides color_, so even an equal colour has to go through to end the
  // tone.
  if (tone_ == Tone::None && color == color_) return;
  color_ = color;
  tone_ = Tone::None;
  MarkChanged();
}

void UiGraphic::SetTone(engine::Tone tone) {
  if (std::exchange(tone_, tone) != tone) MarkChanged();
}

void UiGraphic::SetTakesPointer(bool takes) {
  if (std::exchange(takesPointer_, takes) != takes) UserInterface::HierarchyChanged(Owner());
}

void UiGraphic::SetFade(const engine::Color& fade) {
  if (std::exchange(fade_, fade) != fade) MarkChanged();
}

void UiGraphic::CrossFadeColor(const engine::Color& to, float seconds) {
  UserInterface* ui = UserInterface::Existing();
  // The colour's fade sets alpha as well, so a running fade of alpha has to end too.
  if (ui) ui->StopAnimation(this, kFadeColor);
  if (ui) ui->StopAnimation(this, kFadeAlpha);
  if (seconds <= 0 || !ui || !IsActiveAndEnabled()) return SetFade(to);
  if (to == fade_) return;
  ui->Animate(this, kFadeColor, seconds, [this, from = fade_, to](float t) { SetFade(Lerp(from, to, t)); });
}

void UiGraphic::CrossFadeAlpha(float to, float seconds) {
  UserInterface* ui = UserInterface::Existing();
  if (ui) ui->StopAnimation(this, kFadeAlpha);
  // Reads red, green and blue anew at each step, so that only alpha is set.
  auto setAlpha = [this](float alpha) { SetFade({fade_.r, fade_.g, fade_.b, alpha}); };
  if (seconds <= 0 || !ui || !IsActiveAndEnabled()) return setAlpha(to);
  if (to == fade_.a) return;
  ui->Animate(this, kFadeAlpha, seconds, [setAlpha, from = fade_.a, to](float t) { setAlpha(glm::mix(from, to, t)); });
}

void UiGraphic::MarkChanged() {
  if (changed_) return;
  if (Canvas* canvas = canvas_) canvas->MarkGraphic(*this);
}

void UiGraphic::OnEnable() {
  UserInterface::HierarchyChanged(Owner());
}
void UiGraphic::OnDisable() {
  UserInterface::HierarchyChanged(Owner());
}

}  // namespace engine
