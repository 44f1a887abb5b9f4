/*
 * Puts each call into one of two queues and posts a main-thread pass that runs both, those with an
 * argument first.
 */
#include "shell/MainThreadDispatcher.h"

#include "engine/core/Tasks.h"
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

void MainThreadDispatcher::Queue(CallQueue& queue, std::function<void()> call) {
  // Added before the pass is posted, so that the pass can't come too early for it.
  queue.Add(std::move(call));
  engine::OnMainThread([] {
    WithArgument().Run();
    WithoutArgument().Run();
  });
}

}  // namespace brindlow
