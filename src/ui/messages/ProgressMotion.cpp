/*
 * Moves a progress bar frame by frame, where a progress of exactly 0 means that nothing is
 * reported yet. Restart sets the time of the first sweep; from then on Advance either eases the
 * fill or moves the indicator.
 */
#include "ui/messages/ProgressMotion.h"

#include "engine/core/Clock.h"
#include "engine/math/Math.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/UiImage.h"

using namespace engine;

namespace brindlow {

void ProgressMotion::Restart(UiImage& bar, RectTransform* indicator, double delay) {
  bar.SetFillAmount(0);
  if (indicator) indicator->Owner().SetActive(false);
  progress = 0;
  isIndeterminate_ = false;
  velocity_ = 0;
  indeterminateTime = Clock::Now() + delay;
}

void ProgressMotion::Advance(UiImage& bar, RectTransform* indicator) {
  if (progress != 0) {
    bar.SetFillAmount(SmoothDamp(bar.FillAmount(), progress, velocity_, 0.2f, Clock::Step()));
    if (isIndeterminate_ && indicator) indicator->Owner().SetActive(false);
    isIndeterminate_ = false;
    return;
  }
  bar.SetFillAmount(0);
  const float seconds = static_cast<float>(Clock::Now() - indeterminateTime);
  if (seconds < 0 || !indicator) return;
  if (!isIndeterminate_) {
    isIndeterminate_ = true;
    indicator->Owner().SetActive(true);
    maxX_ = bar.Rectangle().Size().x - indicator->Size().x;
  }
  // One way takes 2 seconds at any width: with maxX_ at 200 the first argument is 200 after 2 s,
  // the far end, and 400 after 4 s, back at the start.
  indicator->SetAnchoredPosition({PingPong(maxX_ * seconds * 0.5f, maxX_), 0});
}

}  // namespace brindlow
