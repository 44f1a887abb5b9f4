#include <gmock/gmock.h>

#include "engine/core/Routine.h"
#include "engine/core/Tasks.h"
#include "engine/core/World.h"

using namespace engine;
using testing::ElementsAre;

namespace {

Task<int> Count(int frames) {
  for (int i = 0; i < frames; ++i) co_await NextFrame();
  co_return frames;
}

struct Host : Component {
  std::vector<std::string> log;
  Routine Run(std::string name) {
    log.push_back(name + " begins");
    const int frames = co_await Count(2);
    log.push_back(name + " counted " + std::to_string(frames));
    auto job = [name] { return name + " worked"; };
    log.push_back(co_await OnWorker(job));
  }
};

TEST(Routine, WaitsForFramesTasksAndWorkers) {
  World world;
  Host* host = world.Create("host")->Add<Host>();
  const RoutineHandle handle = host->StartRoutine(host->Run("a"));
  EXPECT_THAT(host->log, ElementsAre("a begins"));
  world.RunFrame(0.1);
  world.RunFrame(0.1);
  EXPECT_THAT(host->log, ElementsAre("a begins", "a counted 2"));
  for (int i = 0; i < 1000 && handle.IsRunning(); ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    world.RunFrame(0.1);
  }
  EXPECT_THAT(host->log, ElementsAre("a begins", "a counted 2", "a worked"));
}

}  // namespace
