#include "shell/MainThreadInvoker.h"

#include "engine/core/Tasks.h"
#include "shell/CallQueue.h"

namespace brindlow {

namespace {

// Never destroyed: workers may hand over actions while the program ends.
CallQueue& Queue() {
  static auto& queue = *new CallQueue;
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
  const bool isBehindOthers = Queue().Add(std::move(action));
  if (!engine::IsMainThread())
    engine::OnMainThread([] { Queue().Run(); });
  else if (!isBehindOthers || !Queue().IsRunning())  // otherwise the running loop reaches it
    Queue().Run();
}

}  // namespace brindlow
