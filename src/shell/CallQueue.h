#pragma once

#include <deque>
#include <functional>
#include <mutex>

namespace brindlow {

// Calls that any thread hands over, to be run on the main thread in the order given.
class CallQueue {
 public:
  bool Add(std::function<void()> call);  // true when others are waiting before it
  // Until nothing is left, what is added meanwhile too. A call that throws is logged, and the rest still run.
  // A call may itself start a run.
  void Run();
  bool IsRunning() const { return isRunning_; }  // main thread

 private:
  std::mutex mutex_;
  std::deque<std::function<void()>> calls_;
  bool isRunning_ = false;
};

}  // namespace brindlow
