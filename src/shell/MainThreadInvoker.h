#pragma once

#include <functional>

namespace brindlow {

// Hands actions from any thread to the main thread, where they run one at a time in the order given.
// Called on the main thread while nothing is queued, the action has run when Invoke returns. An
// action that throws is logged, and the rest still run.
class MainThreadInvoker {
 public:
  static void Invoke(std::function<void()> action);
};

namespace VantorHelpers {

// Runs the method once on the main thread, after so much real time. Any thread; it can't be called off.
void DelayAsync(std::function<void()> method, double seconds);

}  // namespace VantorHelpers

}  // namespace brindlow
