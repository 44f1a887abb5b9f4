#pragma once

#include <algorithm>

#include "engine/core/Clock.h"

namespace brindlow {

// When a tooltip appears and disappears: a delay after it was requested, and again some seconds later. Times in seconds
// of game time.
class TooltipTimer {
 public:
  // A tooltip that is shown already stays for the whole `showTime` again.
  void Request(bool isShown, float delay, float showTime) {
    if (isShown)
      hideAt_ = engine::Clock::Now() + showTime;
    else
      showAt_ = engine::Clock::Now() + delay;
  }
  void Cancel() { showAt_ = hideAt_ = 0; }
  void HideNow() { hideAt_ = std::min(hideAt_, engine::Clock::Now()); }

  // To be asked in every frame. Each is true once.
  bool MustShow(float showTime) {
    if (!IsDue(showAt_)) return false;
    showAt_ = 0;
    hideAt_ = engine::Clock::Now() + showTime;
    return true;
  }
  bool MustHide() {
    if (!IsDue(hideAt_)) return false;
    hideAt_ = 0;
    return true;
  }

 private:
  static bool IsDue(double time) { return time > 0 && engine::Clock::Now() >= time; }

  double showAt_ = 0, hideAt_ = 0;  // 0: not pending
};

}  // namespace brindlow
