/*
 * Keeps calls in order under a mutex and runs them one by one.
 */
#include "shell/CallQueue.h"

#include "engine/core/Log.h"

namespace brindlow {

bool CallQueue::Add(std::function<void()> call) {
  std::lock_guard lock(mutex_);
  calls_.push_back(std::move(call));
  // The new call is counted: the first into an empty queue gives 1, so false.
  return calls_.size() > 1;
}

void CallQueue::Run() {
  isRunning_ = true;
  while (true) {
    std::function<void()> call;
    {
      std::lock_guard lock(mutex_);
      if (calls_.empty()) break;
      call = std::move(calls_.front());
      calls_.pop_front();
    }
    try {
      // Runs unlocked, so that the call can itself use Add.
      call();
    } catch (...) {
      engine::Log::Failure("A queued call on the main thread");
    }
  }
  isRunning_ = false;
}

}  // namespace brindlow
