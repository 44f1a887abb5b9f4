#include "shell/MainThreadDispatcher.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"

namespace brindlow {

COMPONENT(MainThreadDispatcher)

MainThreadDispatcher::Queue& MainThreadDispatcher::WithArgument() {
  static Queue queue;
  return queue;
}

MainThreadDispatcher::Queue& MainThreadDispatcher::WithoutArgument() {
  static Queue queue;
  return queue;
}

void MainThreadDispatcher::Add(Queue& queue, std::function<void()> call) {
  std::lock_guard lock(queue.mutex);
  queue.calls.push_back(std::move(call));
}

void MainThreadDispatcher::Drain(Queue& queue) {
  while (true) {
    std::function<void()> call;
    {
      std::lock_guard lock(queue.mutex);
      if (queue.calls.empty()) return;
      call = std::move(queue.calls.front());
      queue.calls.pop_front();
    }
    try {
      call();
    } catch (const std::exception& error) {
      engine::Log::Error("A queued call on the main thread failed: {}", error.what());
    }
  }
}

void MainThreadDispatcher::OnWake() {
  Instance = this;
}

void MainThreadDispatcher::OnEnable() {
  if (!executer_.IsRunning()) executer_ = StartRoutine(Executer());
}

engine::Routine MainThreadDispatcher::Executer() {
  while (true) {
    co_await engine::Seconds(0.01);
    Drain(WithArgument());
    Drain(WithoutArgument());
  }
}

}  // namespace brindlow
