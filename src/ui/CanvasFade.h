#pragma once

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/math/AnimationCurve.h"
#include "engine/ui/Canvas.h"

namespace brindlow {

enum class FadeState { FadingIn, FullyVisible, FadingOut, FullyHidden };

// Shows and hides its object with a fade. A fade that is reversed midway continues from the present opacity,
// and one whose object is switched off meanwhile still runs to its end.
class CanvasFade : public engine::Component {
  RECORD(CanvasFade);

 public:
  using Requires = engine::Companions<engine::CanvasGroup>;

  engine::Event<> Hidden;  // the object has been switched off

  // The curves give the opacity over the fade's time, both from 0 to 1.
  void SetFadeIn(engine::AnimationCurve curve, float seconds);
  void SetFadeOut(engine::AnimationCurve curve, float seconds);

  void Show();  // switches the object on and fades in, from nothing unless it was fading out
  void Hide();  // fades out and switches the object off
  void HideAtOnce();
  FadeState State() const { return state_; }

 protected:
  void OnWake() override;

 private:
  void Begin(FadeState direction, float progress);
  engine::Routine Fade(float progress);
  engine::CanvasGroup& Group() const { return *Owner().Get<engine::CanvasGroup>(); }

  engine::AnimationCurve fadeInCurve_ = engine::AnimationCurve::Line(0, 0, 1, 1);
  engine::AnimationCurve fadeOutCurve_ = engine::AnimationCurve::Line(0, 1, 1, 0);
  float fadeInTime_ = 0.2f;  // seconds
  float fadeOutTime_ = 0.15f;
  FadeState state_ = FadeState::FullyHidden;
  engine::RoutineHandle fade_;
};

}  // namespace brindlow
