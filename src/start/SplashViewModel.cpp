/*
 * Plays the splash as one routine: delay, fade in, pause, wait for permission, fade out, then
 * switch the object off and call the completion action.
 */
#include "start/SplashViewModel.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/ui/Canvas.h"

namespace brindlow {

COMPONENT(SplashViewModel, FIELD(canvasGroup_).Required(), FIELD(delayTime_), FIELD(inTime_), FIELD(pauseTime_),
          FIELD(outTime_))

void SplashViewModel::OnStart() {
  canvasGroup_->SetAlpha(0);
  StartRoutine(Play());
}

engine::Routine SplashViewModel::Play() {
  const auto progressSince = [](double start, float seconds) {
    return static_cast<float>((engine::Clock::Now() - start) / seconds);
  };
  co_await engine::Seconds(delayTime_);

  double start = engine::Clock::Now();
  // Progress comes from the clock, not from counting frames: with inTime_ at 0.5, a frame 0.25
  // seconds after the start gets t = 0.5 and half the opacity.
  for (float t = 0; t < 1; t = progressSince(start, inTime_)) {
    canvasGroup_->SetAlpha(engine::SmoothStep(0, 1, t));
    co_await engine::NextFrame();
  }
  // The loop ends once t reaches 1 without drawing that value, so full opacity is set here.
  canvasGroup_->SetAlpha(1);

  co_await engine::Seconds(pauseTime_);
  co_await engine::Until([this] { return canFadeOut_; });

  start = engine::Clock::Now();
  for (float t = 0; t < 1; t = progressSince(start, outTime_)) {
    canvasGroup_->SetAlpha(1 - engine::SmoothStep(0, 1, t));
    co_await engine::NextFrame();
  }
  const std::function<void()> completed = onCompleted_;  // switching the object off ends this routine
  Owner().SetActive(false);
  if (completed) completed();
}

}  // namespace brindlow
