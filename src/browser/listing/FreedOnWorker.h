#pragma once

#include <memory>

#include "engine/core/Tasks.h"

namespace brindlow {

// Shares a value that is freed on a worker: it may be the last owner of thousands of records, whose release would cost
// a frame.
template <class T>
std::shared_ptr<T> FreedOnWorker(T value) {
  return {new T(std::move(value)), [](T* ended) {
            std::unique_ptr<T> owned(ended);
            if (engine::IsMainThread() && !engine::AreJobsEnding())
              engine::StartJob([owned = std::move(owned)]() mutable { owned.reset(); });
          }};
}

}  // namespace brindlow
