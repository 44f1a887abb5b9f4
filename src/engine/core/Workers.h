#pragma once

#include <memory>

namespace engine {

namespace detail {
class JobBase;
}

// The threads behind StartJob and the queue behind OnMainThread.
class Workers {
 public:
  static void Queue(std::shared_ptr<detail::JobBase> job);
  static void AddWhenStuck();  // each frame: another thread if all of them have been blocked for a while
  static void RunMainThreadCalls();
  static void DropMainThreadCalls();
};

}  // namespace engine
