#pragma once

#include <functional>
#include <stop_token>

#include "engine/core/Routine.h"

namespace brindlow {

// Long work of the main thread in slices, between which frames go on: 12 ms of each frame, shared by
// all that are at work at the same time. What the actions cause in physics and rendering counts against the slice.
class MainThreadTaskProcessor {
 public:
  using Progress = std::function<void(int percent)>;

  // `action` is called with every number below `count`, in order. It is never interrupted: keep it short.
  MainThreadTaskProcessor(size_t count, std::function<void(size_t)> action)
      : count_(count), action_(std::move(action)) {}

  // The first slice runs at once. Throws what an action throws; the others then don't run. Throws
  // engine::Cancelled before the next action once `cancel` asks for it. Awaited while this object lives.
  engine::Task<> ProcessTasksAsync(Progress progress, std::stop_token cancel);

 private:
  size_t count_;
  std::function<void(size_t)> action_;
};

}  // namespace brindlow
