/*
 * Drives routines through a World frame by frame and compares the order of the strings they push
 * into one shared list. Starting a routine runs it up to its first wait at once, and Run then
 * resumes it in later frames. Cleanup objects inside the coroutines add a line when they are
 * destroyed, which shows when an ended routine lets go of its locals. TakeLog empties the list
 * between steps, so that the next expectation sees only what came after.
 */
#include "engine/core/Routine.h"

#include <gmock/gmock.h>

#include "engine/core/World.h"
#include "LoggedLines.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

std::vector<std::string> log;
std::vector<std::string> TakeLog() {
  return std::exchange(log, {});
}

struct Cleanup {
  std::string name;
  ~Cleanup() { log.push_back(name + " cleaned"); }
};

// With 0 frames it returns without waiting. With 3 it throws after its last wait, so the error
// arises in a resumed coroutine and has to reach the one that awaits it.
Task<int> Count(int frames) {
  const Cleanup cleanup{"count"};
  for (int i = 0; i < frames; ++i) co_await NextFrame();
  if (frames == 3) throw std::runtime_error("three");
  co_return frames;
}

struct Host : Component {
  bool isReady = false;

  // Never ends by itself, so its clean-up line appears only when something stops it. The name is
  // taken by value because it must live in the coroutine across the waits.
  Routine Steps(std::string name) {
    const Cleanup cleanup{name};
    for (int i = 0;; ++i) {
      log.push_back(name + std::to_string(i));
      co_await NextFrame();
    }
  }
  // Calls back from inside the running routine. The last line is logged only if the routine is
  // resumed once more after the callback.
  Routine Once(std::string name, std::function<void()> then) {
    const Cleanup cleanup{name};
    co_await NextFrame();
    then();
    co_await NextFrame();
    log.push_back(name + " went on");
  }
};

class Routines : public testing::Test {
 protected:
  Routines() { log.clear(); }
  void Run(int frames, double seconds = 0.1) {
    for (int i = 0; i < frames; ++i) world.RunFrame(seconds);
  }
  World world;
  // The initializers run in the order of declaration: the object needs the world, and the host
  // needs the object.
  SceneObject* object = world.Create("host");
  Ref<Host> host = object->Add<Host>();
};

TEST_F(Routines, RunInStartOrderFromTheirFirstStep) {
  host->StartRoutine(host->Steps("a"));
  host->StartRoutine(host->Steps("b"));
  EXPECT_THAT(TakeLog(), ElementsAre("a0", "b0"));
  Run(2);
  EXPECT_THAT(TakeLog(), ElementsAre("a1", "b1", "a2", "b2"));
}

TEST_F(Routines, EndInEveryWayWithTheirCleanUp) {
  struct Way {
    const char* name;
    std::function<void(Host&, RoutineHandle)> stop;
    bool alsoStopsOthers = false;  // of the same object
  };
  const Way ways[] = {
      {"handle", [](Host&, RoutineHandle handle) { handle.Stop(); }},
      {"all of the component", [](Host& host, RoutineHandle) { host.StopAllRoutines(); }},
      {"component destroyed", [&](Host& host, RoutineHandle) { world.DestroyNow(&host); }},
      {"object inactive", [](Host& host, RoutineHandle) { host.Owner().SetActive(false); }, true},
      {"object destroyed", [&](Host& host, RoutineHandle) { world.DestroyNow(&host.Owner()); }, true},
  };
  for (const Way& way : ways) {
    SCOPED_TRACE(way.name);
    SceneObject* parent = world.Create("parent");
    Host* stopped = world.Create("host", parent)->Add<Host>();
    Host* other = stopped->Owner().Add<Host>();
    const RoutineHandle handle = stopped->StartRoutine(stopped->Steps("x"));
    const RoutineHandle otherHandle = other->StartRoutine(other->Steps("other"));
    // Starting logged x0 and this frame logs x1, so x2 would be the sign of a routine that was
    // resumed after its stop.
    Run(1);
    TakeLog();
    way.stop(*stopped, handle);
    EXPECT_FALSE(handle.IsRunning());
    EXPECT_EQ(otherHandle.IsRunning(), !way.alsoStopsOthers);
    EXPECT_EQ(TakeLog().front(), "x cleaned");
    // Makes the objects active again, in case the routine was only paused by inactivity. It must
    // have ended for good.
    for (SceneObject* child : parent->Children()) child->SetActive(true);
    Run(1);
    EXPECT_THAT(TakeLog(), testing::Not(testing::Contains("x2")));
    world.DestroyNow(parent);
  }
}

TEST_F(Routines, MayStopThemselves) {
  RoutineHandle handle;
  // The handle is captured by reference because it is assigned only after the list is made. The
  // callback runs a frame after the start, when the assignment is done. Destroying the object
  // comes last, since the other ways still need the host.
  const std::function<void()> ways[] = {[&] { handle.Stop(); }, [&] { object->SetActive(false); },
                                        [&] { world.DestroyNow(object); }};
  for (const auto& stop : ways) {
    object->SetActive(true);
    handle = host->StartRoutine(host->Once("x", stop));
    Run(3);
    EXPECT_FALSE(handle.IsRunning());
    // The routine runs on from the callback to its next wait and is cleaned up without being
    // resumed, so "went on" is missing.
    EXPECT_THAT(TakeLog(), ElementsAre("x cleaned"));
  }
}

TEST_F(Routines, GoOnWhileTheirComponentIsDisabled) {
  host->StartRoutine(host->Steps("a"));
  host->SetEnabled(false);
  Run(1);
  EXPECT_THAT(log, ElementsAre("a0", "a1"));
}

Routine Nest(int frames) {
  const Cleanup cleanup{"nest"};
  try {
    const int counted = co_await Count(frames);
    log.push_back("counted " + std::to_string(counted));
  } catch (const std::exception& error) {
    log.push_back(error.what());
  }
}

TEST_F(Routines, AwaitOthersForValuesAndErrors) {
  StartRoutine(Nest(0));
  // Its three waits need three frames. After two, only the routine with 0 frames has logged, which
  // finished while it was started.
  StartRoutine(Nest(3));
  Run(2);
  EXPECT_THAT(TakeLog(), ElementsAre("count cleaned", "counted 0", "nest cleaned"));
  Run(1);
  EXPECT_THAT(TakeLog(), ElementsAre("count cleaned", "three", "nest cleaned"));
  RoutineHandle stopped = StartRoutine(Nest(5));
  Run(1);
  stopped.Stop();
  // Stopping the outer routine also destroys the task it awaits, the inner one first. Neither the
  // value nor the error handler runs.
  EXPECT_THAT(TakeLog(), ElementsAre("count cleaned", "nest cleaned"));
}

// Each level awaits the next, so 20,000 coroutines are suspended at once and then return one after
// the other. Resuming each by a nested call would use up the stack.
Task<int> Sum(int depth) {
  if (depth == 0) co_return 0;
  const int below = co_await Sum(depth - 1);
  co_return below + 1;
}
Routine Deep(int* result) {
  *result = co_await Sum(20'000);
}

TEST_F(Routines, DeepChainsNeedNoStack) {
  int result = 0;
  StartRoutine(Deep(&result));
  EXPECT_EQ(result, 20'000);
}

Routine WaitFor(RoutineHandle other, std::string name) {
  co_await Finished(other);
  log.push_back(name);
}

TEST_F(Routines, WaitForEachOther) {
  RoutineHandle first = host->StartRoutine(host->Steps("a"));
  StartRoutine(WaitFor(first, "first ended"));
  Run(1);
  TakeLog();
  first.Stop();
  Run(1);
  // The awaited routine has already ended here, so this one passes its wait during the start, with
  // no further frame.
  StartRoutine(WaitFor(first, "at once"));
  EXPECT_THAT(TakeLog(), ElementsAre("a cleaned", "first ended", "at once"));
}

Routine Waits(Host* host) {
  co_await Seconds(0.25);
  log.push_back("game");
  co_await RealSeconds(0.25);
  log.push_back("real");
  co_await Until([host] { return host->isReady; });
  log.push_back("ready");
  co_await EndOfFrame();
  log.push_back("end");
  co_await Until([]() -> bool { throw std::runtime_error("test failed"); });
}

TEST_F(Routines, WaitForTimesAndConditions) {
  LoggedLines lines;
  // A frame of 0.1 counts as 0.05 of game time. The first wait of 0.25 thus takes five frames, and
  // the following wait in real time takes three, as 0.2 is too short and 0.3 is enough.
  Clock::SetScale(0.5f);
  StartRoutine(Waits(host));
  Run(4);
  EXPECT_THAT(TakeLog(), ElementsAre());
  Run(1);
  EXPECT_THAT(TakeLog(), ElementsAre("game"));
  Run(3);
  EXPECT_THAT(TakeLog(), ElementsAre("real"));
  Run(3);
  host->isReady = true;
  Run(1);
  // The condition holds and the end of the frame is reached within a single Run. The condition
  // that throws is asked in that frame too, and its error ends in the log.
  EXPECT_THAT(TakeLog(), ElementsAre("ready", "end"));
  EXPECT_THAT(lines.lines, ElementsAre(HasSubstr("test failed")));
}

// What moves doesn't leap after a delay, but a time that is measured includes it.
TEST_F(Routines, ADelayCountsInRealTimeAlone) {
  // One frame of 7 seconds stands for a long delay.
  Run(1, 7);
  EXPECT_EQ(Clock::RealNow(), 7);
  EXPECT_LT(Clock::Now(), 0.5);
  EXPECT_LT(Clock::RealStep(), 0.5f);
}

TEST_F(Routines, FailingOneIsLoggedWithItsOrigin) {
  LoggedLines lines;
  host->StartRoutine(host->Once("x", [] { throw std::runtime_error("no luck"); }));
  host->StartRoutine(host->Steps("a"));
  Run(2);
  EXPECT_THAT(lines.lines, ElementsAre(AllOf(HasSubstr("Host"), HasSubstr("'host'"), HasSubstr("no luck"))));
  // The failure ends only the routine that threw; the other one of the same host goes on.
  EXPECT_THAT(log, testing::Contains("a2"));
}

TEST_F(Routines, NeverResumeInADeadObject) {
  RoutineHandle handle = StartRoutine(host->Steps("a"));  // not the host's own, but one of its functions
  world.DestroyNow(object);
  Run(1);
  EXPECT_FALSE(handle.IsRunning());
  EXPECT_THAT(log, ElementsAre("a0", "a cleaned"));
}

struct Door : Component {
  ~Door() override { log.push_back("door freed"); }
  Routine Close() {
    const Cleanup cleanup{"close"};
    // Logs each time the condition is asked, so asking it after the door is destroyed would show
    // up in the list.
    co_await Until([] {
      log.push_back("asked");
      return false;
    });
  }
  Routine Lock() {
    const Cleanup cleanup{"lock"};
    co_await Seconds(10);
  }
};

TEST_F(Routines, EndBeforeTheirObjectIsFreedWhoeverStartedThem) {
  Door* door = world.Create("door")->Add<Door>();
  StartRoutine(door->Close());
  StartRoutine(door->Lock());
  TakeLog();
  world.DestroyNow(&door->Owner());
  Run(1);
  // Both routines were started without the door's own StartRoutine, yet their locals are gone
  // before its destructor runs. Locals may therefore still use the component while they are
  // cleaned up.
  EXPECT_THAT(log, ElementsAre("close cleaned", "lock cleaned", "door freed"));
}

Routine Work(int* done) {
  // Steps of at least 0.1 ms fit about ten times into a slice of 1 ms. The 40 steps then need four
  // slices: one during the start and three in later frames.
  TimeSlice slice(1);
  while (*done < 40) {
    const Stopwatch watch;
    while (watch.Milliseconds() < 0.1) {
    }
    ++*done;
    co_await slice;
  }
}

TEST_F(Routines, LongWorkIsCutIntoSlices) {
  int done = 0;
  RoutineHandle work = StartRoutine(Work(&done));
  EXPECT_THAT(done, testing::AllOf(testing::Gt(0), testing::Lt(20)));
  int frames = 0;
  for (; work.IsRunning(); ++frames) Run(1);
  EXPECT_EQ(done, 40);
  EXPECT_GE(frames, 3);
}

TEST_F(Routines, RepeatedCallsCatchUp) {
  int calls = 0;
  RoutineHandle repeating = host->CallEvery(1 / 48.0f, [&] {
    ++calls;
    // Also ends the calls still due in the same frame, so the count stays at exactly 100. The
    // handle is captured by reference because CallEvery returns it only later.
    if (calls == 100) repeating.Stop();
  });
  // Unlike the routines above, repeated and delayed calls go on while the object is inactive.
  object->SetActive(false);
  Run(20, 0.05);
  // Twenty frames of 0.05 make one second, which holds 48 calls: about 2.4 in a frame, so a frame
  // must make several.
  EXPECT_NEAR(calls, 48, 1);
  Run(100, 0.05);
  EXPECT_EQ(calls, 100);
  host->CallAfter(0.1f, [&] { calls = 0; });
  Run(1, 0.05);
  EXPECT_EQ(calls, 100);
  // After one frame 0.05 of the delay of 0.1 has passed. Two more bring it to 0.15, which leaves
  // room for rounding.
  Run(2, 0.05);
  EXPECT_EQ(calls, 0);
}

}  // namespace
