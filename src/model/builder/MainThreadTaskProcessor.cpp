/*
 * Runs numbered actions until the frame's time slice is spent, reports progress, waits a frame and
 * goes on. concurrentCount is shared by all running processors, so three at once get 4 ms each.
 */
#include "model/builder/MainThreadTaskProcessor.h"

#include "engine/core/Tasks.h"
#include "engine/physics/Physics.h"
#include "engine/render/Renderer.h"

namespace brindlow {
namespace {

constexpr int kThresholdMS = 12;
constexpr size_t kActionsBetweenCatchUps = 32;
int concurrentCount = 0;

struct AtWork {
  AtWork() { ++concurrentCount; }
  ~AtWork() { --concurrentCount; }
};

// With very many at work each still gets a millisecond.
engine::TimeSlice NextSlice() {
  return engine::TimeSlice(std::max(kThresholdMS / concurrentCount, 1));
}

}  // namespace

engine::Task<> MainThreadTaskProcessor::ProcessTasksAsync(Progress progress, std::stop_token cancel) {
  // Must come before NextSlice, which divides by the count; it is undone on exceptions too.
  const AtWork atWork;
  progress(0);
  engine::TimeSlice slice = NextSlice();
  for (size_t i = 0; i < count_; ++i) {
    if (cancel.stop_requested()) throw engine::Cancelled();
    action_(i);
    if (i % kActionsBetweenCatchUps == 0) {
      engine::Physics::CatchUp();
      engine::Renderer::CatchUp();
    }
    if (!slice.IsSpent()) continue;
    // After number 49 of 200 this reports 25.
    progress(static_cast<int>((i + 1) * 100 / count_));
    co_await engine::NextFrame();
    // Asked anew each frame, as other processors may have started or ended.
    slice = NextSlice();
  }
  if (cancel.stop_requested()) throw engine::Cancelled();
  progress(100);
}

}  // namespace brindlow
