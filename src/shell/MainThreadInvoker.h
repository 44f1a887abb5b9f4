#pragma once

#include <functional>

namespace brindlow {

// As engine::OnMainThread, for callers that may be on the main thread already: there, while nothing is queued, the
// action has run when Invoke returns. Actions run one at a time in the order given; one that throws is logged.
class MainThreadInvoker {
 public:
  static void Invoke(std::function<void()> action);
};

namespace VantorHelpers {

// Runs the method once on the main thread, after so much real time. Any thread; it can't be called off.
void DelayAsync(std::function<void()> method, double seconds);

}  // namespace VantorHelpers

}  // namespace brindlow
