/*
 * Colours a plane in front of the eyes, either at once or step by step in a routine that runs once
 * per frame. All writes go through SetColor, which also decides whether the plane is active. Each
 * fade starts from the colour then showing, so a new one can take over midway without a jump.
 */
#include "input/player/CameraFadeManager.h"

#include "engine/core/Clock.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/ui/UiGraphic.h"

namespace brindlow {

using engine::Color;

COMPONENT(CameraFadeManager, FIELD(fadePlane_).Required())

namespace {
constexpr float kShortFade = 0.1f;
}  // namespace

void CameraFadeManager::OnStart() {
  Instance = this;
  SetColor(CurrentColor());
}

Color CameraFadeManager::CurrentColor() const {
  return fadePlane_->Color();
}

void CameraFadeManager::SetColor(Color color) {
  fadePlane_->SetColor(color);
  // A fully clear plane is deactivated, as there is nothing to see.
  fadePlane_->Owner().SetActive(color.a > 0);
}

void CameraFadeManager::FadeToColorOverTime(Color targetColor, float seconds, std::function<void()> onCompleted) {
  StartRoutine(Fade(targetColor, seconds, std::move(onCompleted)));
}

engine::Routine CameraFadeManager::Fade(Color target, float seconds, std::function<void()> onCompleted) {
  const Color start = CurrentColor();
  const double startTime = engine::Clock::Now();
  // With zero seconds or less the loop is skipped, which also avoids dividing by zero. At 0.05 s
  // of a 0.1 s fade the blend is 0.5.
  for (double elapsed = 0; elapsed < seconds; elapsed = engine::Clock::Now() - startTime) {
    SetColor(engine::Lerp(start, target, static_cast<float>(elapsed / seconds)));
    co_await engine::NextFrame();
  }
  // Frames rarely hit the end exactly, so the target is set outright before the callback runs.
  SetColor(target);
  if (onCompleted) onCompleted();
}

void CameraFadeManager::StartFade(Color fadeTo) {
  if (fadeTo.a > 0)
    SetColor(fadeTo);
  else
    CallAfter(kShortFade, [this, fadeTo] { SetColor(fadeTo); });
}

void CameraFadeManager::StartTeleportFade() {
  // The way back starts from the first fade's callback, so the two don't overlap.
  FadeToColorOverTime({0, 0, 0, 1}, kShortFade, [this] { FadeToColorOverTime({0, 0, 0, 0}, kShortFade); });
}

}  // namespace brindlow
