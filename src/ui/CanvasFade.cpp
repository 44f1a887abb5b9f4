/*
 * Fades a canvas group in or out over time and switches its object on and off to match. Show and
 * Hide work out where to start and pass it to Begin, which replaces the running fade with a new
 * one. HideAtOnce is the common end of hiding, with or without a fade.
 */
#include "ui/CanvasFade.h"

#include "engine/core/Clock.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"

using namespace engine;

namespace brindlow {

COMPONENT(CanvasFade, FIELD(fadeInCurve_), FIELD(fadeInTime_), FIELD(fadeOutCurve_), FIELD(fadeOutTime_), FIELD(Hidden),
          METHOD(Show), METHOD(Hide), METHOD(HideAtOnce))

void CanvasFade::OnWake() {
  if (Group().Alpha() > 0) state_ = FadeState::FullyVisible;
}

void CanvasFade::SetFadeIn(AnimationCurve curve, float seconds) {
  fadeInCurve_ = std::move(curve);
  fadeInTime_ = seconds;
}

void CanvasFade::SetFadeOut(AnimationCurve curve, float seconds) {
  fadeOutCurve_ = std::move(curve);
  fadeOutTime_ = seconds;
}

void CanvasFade::Show() {
  const float progress = state_ == FadeState::FadingOut ? Group().Alpha() : 0;
  Group().SetAlpha(progress);
  Owner().SetActive(true);
  Begin(FadeState::FadingIn, progress);
}

void CanvasFade::Hide() {
  if (state_ == FadeState::FadingOut) return;
  if (!Owner().IsActiveInHierarchy() || Group().Alpha() == 0) return HideAtOnce();
  // With the default straight curves, hiding at opacity 0.4 starts at progress 0.6, where the
  // falling line is at 0.4 too.
  Begin(FadeState::FadingOut, 1 - Group().Alpha());
}

void CanvasFade::HideAtOnce() {
  std::exchange(fade_, {}).Stop();
  state_ = FadeState::FullyHidden;
  Owner().SetActive(false);
  Hidden();
}

void CanvasFade::Begin(FadeState direction, float progress) {
  fade_.Stop();
  // Set before the routine starts, since Fade takes its direction from state_.
  state_ = direction;
  fade_ = engine::StartRoutine(Fade(progress));  // not the object's own, which would stop with it
}

Routine CanvasFade::Fade(float progress) {
  const bool isFadingIn = state_ == FadeState::FadingIn;
  const float seconds = isFadingIn ? fadeInTime_ : fadeOutTime_;
  do {
    // A time of 0 finishes in one step and avoids the division.
    progress = seconds > 0 ? progress + Clock::Step() / seconds : 1;
    Group().SetAlpha(Clamp01((isFadingIn ? fadeInCurve_ : fadeOutCurve_).At(progress)));
    co_await NextFrame();
  } while (progress < 1);
  // Cleared first, so that HideAtOnce does not stop the routine it is called from.
  fade_ = {};
  if (!isFadingIn) co_return HideAtOnce();
  Group().SetAlpha(1);
  state_ = FadeState::FullyVisible;
}

}  // namespace brindlow
