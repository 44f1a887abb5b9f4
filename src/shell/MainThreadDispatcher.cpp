#include "shell/MainThreadDispatcher.h"

#include "engine/data/Fields.h"

namespace brindlow {

COMPONENT(MainThreadDispatcher)

CallQueue& MainThreadDispatcher::WithArgument() {
  static auto& queue = *new CallQueue;
  return queue;
}

CallQueue& MainThreadDispatcher::WithoutArgument() {
  static auto& queue = *new CallQueue;
  return queue;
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
    WithArgument().Run();
    WithoutArgument().Run();
  }
}

}  // namespace brindlow
