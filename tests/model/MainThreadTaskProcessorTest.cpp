/*
 * Runs two routines on one task processor and checks that every frame in which the second is still
 * at work adds to the count of spent time slices.
 */
#include <gtest/gtest.h>

#include "engine/core/Routine.h"
#include "engine/core/World.h"
#include "model/builder/MainThreadTaskProcessor.h"

namespace brindlow {
namespace {

engine::Routine Process(MainThreadTaskProcessor* processor) {
  co_await processor->ProcessTasksAsync([](int) {}, {});
}

// Scripts that wait until the program is idle go by the spent slices.
TEST(MainThreadTaskProcessorTest, SeveralAtWorkSpendTheirSharesOfTheSlice) {
  engine::World world;
  engine::TimeSlice::SetCounted(true);
  MainThreadTaskProcessor processor(5000, [](size_t) {});
  const engine::RoutineHandle first = engine::StartRoutine(Process(&processor));
  const engine::RoutineHandle second = engine::StartRoutine(Process(&processor));
  int frames = 0;
  for (; second.IsRunning(); ++frames) {
    // Taken before the frame, so that the comparison covers this frame alone. The frame in which
    // the second routine ends may leave its slice unspent.
    const uint64_t spent = engine::TimeSlice::SpentCount();
    world.RunFrame(0.01);
    EXPECT_TRUE(engine::TimeSlice::SpentCount() > spent || !second.IsRunning()) << "in frame " << frames;
  }
  EXPECT_GT(frames, 5);
  EXPECT_FALSE(first.IsRunning());
  // Counting is a global setting and would otherwise stay on for later tests.
  engine::TimeSlice::SetCounted(false);
}

}  // namespace
}  // namespace brindlow
