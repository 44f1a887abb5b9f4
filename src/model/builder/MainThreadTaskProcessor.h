#pragma once

#include <functional>
#include <stop_token>

#include "engine/core/Routine.h"

namespace brindlow {

// Runs long work of the main thread in slices, so that frames go on between them. All processors together get 12 ms of
// each frame, in which the work that the actions cause in physics and rendering is counted.
class MainThreadTaskProcessor {
 public:
  using Progress = std::function<void(int percent)>;

  // `action` is called with every number below `count`, in order. It is never interrupted: keep it short.
  MainThreadTaskProcessor(size_t count, std::function<void(size_t)> action)
      : count_(count), action_(std::move(action)) {}

  // The first slice runs at once. An exception from an action ends it. Throws engine::Cancelled before the next action
  // once `cancel` asks for it. This object must outlive the task.
  engine::Task<> ProcessTasksAsync(Progress progress, std::stop_token cancel);

 private:
  size_t count_;
  std::function<void(size_t)> action_;
};

}  // namespace brindlow
