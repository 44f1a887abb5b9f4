#include "shell/MainThreadInvoker.h"

#include <deque>
#include <mutex>

#include "engine/core/Log.h"
#include "engine/core/Tasks.h"

namespace brindlow {

namespace {

class ActionQueue {
 public:
  // True when a run under way will reach it.
  bool Add(std::function<void()> action) {
    std::lock_guard lock(mutex_);
    actions_.push_back(std::move(action));
    return isRunning_ && actions_.size() > 1;
  }

  // On the main thread, until nothing is left. An action may add others, and may itself start a run.
  void Run() {
    {
      std::lock_guard lock(mutex_);
      isRunning_ = true;
    }
    while (std::function<void()> action = Take()) {
      try {
        action();
      } catch (const std::exception& error) {
        engine::Log::Error("An action on the main thread failed: {}", error.what());
      }
    }
  }

 private:
  std::function<void()> Take() {
    std::lock_guard lock(mutex_);
    if (actions_.empty()) {
      isRunning_ = false;
      return nullptr;
    }
    std::function<void()> action = std::move(actions_.front());
    actions_.pop_front();
    return action;
  }

  std::mutex mutex_;
  std::deque<std::function<void()>> actions_;
  bool isRunning_ = false;
};

// Never destroyed: workers may hand over actions while the program ends.
ActionQueue& Queue() {
  static auto& queue = *new ActionQueue;
  return queue;
}

engine::Routine RunLater(std::function<void()> method, double seconds) {
  co_await engine::RealSeconds(seconds);
  method();
}

}  // namespace

void VantorHelpers::DelayAsync(std::function<void()> method, double seconds) {
  MainThreadInvoker::Invoke([=] { engine::StartRoutine(RunLater(method, seconds)); });
}

void MainThreadInvoker::Invoke(std::function<void()> action) {
  const bool isReached = Queue().Add(std::move(action));
  if (!engine::IsMainThread())
    engine::OnMainThread([] { Queue().Run(); });
  else if (!isReached)
    Queue().Run();
}

}  // namespace brindlow
