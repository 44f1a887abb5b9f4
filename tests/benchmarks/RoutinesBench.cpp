/*
 * Times a frame in which 10,000 components each have a routine waiting for the next frame, which
 * shows what it costs to resume them all.
 */
#include "Bench.h"
#include "engine/core/World.h"

using namespace engine;

namespace {

struct Waiter : Component {
  int frames = 0;
  Routine Wait() {
    while (true) {
      co_await NextFrame();
      ++frames;
    }
  }
};

}  // namespace

FIGURES(Routines, {"routines.frame", "ms", 0.5}) {
  World world;
  for (int i = 0; i < 10'000; ++i) {
    Waiter* waiter = world.Create("waiter")->Add<Waiter>();
    waiter->StartRoutine(waiter->Wait());
  }
  world.RunFrame(0.01);
  bench::Report("routines.frame", bench::BestOf(50, [&] { world.RunFrame(0.01); }));
}
