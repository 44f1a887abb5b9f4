/*
 * Runs work on worker threads and checks how its results, errors and cancellation come back. A
 * routine gets a job's result while frames run, so those tests turn frames through RunUntil;
 * Result blocks instead and needs no frame. Calls for the main thread queue up until a frame, and
 * the semaphore lets routines in one at a time. Jobs refer to locals of the tests, so such a test
 * waits for them before it returns.
 */
#include "engine/core/Tasks.h"

#include <gmock/gmock.h>

#include <numeric>

#include "engine/core/World.h"
#include "LoggedLines.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class Tasks : public testing::Test {
 protected:
  // Waits until the test holds. If it never does, ctest's time-out ends the program.
  void RunUntil(const std::function<bool()>& test) {
    while (!test()) {
      world.RunFrame(0.01);
      std::this_thread::yield();
    }
  }
  World world;
};

Routine Load(int number, std::stop_token cancel, std::vector<std::string>* log) {
  const auto job = [number] {
    // Returned as text, so that a job run on the wrong thread shows up in the expected list.
    if (IsMainThread()) return std::string("on the main thread");
    if (number < 0) throw std::runtime_error("negative");
    return std::to_string(number);
  };
  try {
    const std::string loaded = co_await StartJob(job, cancel);
    log->push_back(IsMainThread() ? loaded : "resumed elsewhere");
  } catch (const Cancelled&) {
    log->push_back("cancelled");
  } catch (const std::exception& error) {
    log->push_back(error.what());
  }
}

TEST_F(Tasks, RoutinesAwaitWorkers) {
  std::vector<std::string> log;
  const auto load = [&](int number, std::stop_token cancel) {
    // Waiting for one more line finishes each load before the next starts, so the order of the
    // results is fixed.
    const size_t before = log.size();
    StartRoutine(Load(number, cancel, &log));
    RunUntil([&] { return log.size() > before; });
  };
  std::stop_source source;
  load(1, source.get_token());
  load(-1, source.get_token());
  // The stop is requested before the third job starts, and its routine gets Cancelled instead of
  // "2".
  source.request_stop();
  load(2, source.get_token());
  EXPECT_THAT(log, ElementsAre("1", "negative", "cancelled"));
}

TEST_F(Tasks, StoppedRoutineLeavesItsJobAlone) {
  std::vector<std::string> log;
  std::atomic<bool> go = false, done = false;
  // The lambda is itself a coroutine. It captures nothing and takes what it needs as parameters,
  // which are kept in the coroutine across the wait.
  static const auto await = [](Job<int> job, std::vector<std::string>* into) -> Routine {
    into->push_back(std::to_string(co_await job));
  };
  RoutineHandle handle = StartRoutine(await(StartJob([&] {
                                              // Holds the job on its worker until the routine that
                                              // awaits it has been stopped.
                                              go.wait(false);
                                              done = true;
                                              return 1;
                                            }),
                                            &log));
  handle.Stop();
  go = true;
  go.notify_all();
  RunUntil([&] { return done.load(); });
  // One more frame, in which the result would reach the routine if it were still waiting.
  world.RunFrame(0.01);
  EXPECT_TRUE(log.empty());
}

TEST_F(Tasks, GoOnOnTheWorker) {
  Job<std::string> job = StartJob([] {
                           // A unique_ptr can't be copied, so the result must be moved into the
                           // next step: 20 becomes 21 and then "21".
                           return std::make_unique<int>(20);
                         }).Then([](std::unique_ptr<int> value) {
                             return *value + 1;
                           }).Then([](int value) { return std::to_string(value); });
  EXPECT_EQ(job.Result(), "21");
  // The error skips the second step and comes out of the last job of the chain.
  Job<int> failing = StartJob([]() -> int { throw std::runtime_error("first"); }).Then([](int value) { return value; });
  EXPECT_THROW(failing.Result(), std::runtime_error);
}

TEST_F(Tasks, JobsMayWaitForJobs) {
  // Far more than there are threads, each waiting for one behind it in the queue.
  std::function<int(int)> sum = [&](int depth) -> int {
    return depth == 0 ? 0 : StartJob([&, depth] { return sum(depth - 1); }).Result() + 1;
  };
  std::vector<Job<int>> jobs;
  // Each of the 50 jobs starts a chain of 20 more, 1050 in all. A worker that only slept while it
  // waited would soon leave none to run the rest.
  for (int i = 0; i < 50; ++i) jobs.push_back(StartJob([&] { return sum(20); }));
  for (Job<int>& job : jobs) EXPECT_EQ(job.Result(), 20);
}

TEST_F(Tasks, BlockedWorkersAreJoinedByOthers) {
  std::atomic<bool> go = false;
  std::vector<Job<void>> jobs;
  for (int i = 0; i < 40; ++i) jobs.push_back(StartJob([&] { go.wait(false); }));
  // The job that frees the others stands behind 40 blocked ones. A pool of 40 threads or fewer
  // reaches it only by adding threads.
  jobs.push_back(StartJob([&] {
    go = true;
    go.notify_all();
  }));
  for (Job<void>& job : jobs) job.Result();  // while no frame runs, and the main thread is blocked by the first too
}

TEST_F(Tasks, ComputingJobsGetNoMoreThreadsThanCores) {
  std::atomic<bool> go = false;
  std::atomic<unsigned> running = 0;
  std::vector<Job<void>> jobs;
  for (int i = 0; i < 100; ++i)
    jobs.push_back(StartJob([&] {
      ++running;
      while (!go) continue;
    }));
  const unsigned cores = std::max(4u, std::thread::hardware_concurrency());
  RunUntil([&] { return running >= cores; });
  // Gives the pool time to start threads it should not, before they are counted.
  std::this_thread::sleep_for(std::chrono::milliseconds(200));
  EXPECT_LT(running, cores + 4);
  // Has to come before the results are asked for, as no job ends until it is set.
  go = true;
  for (Job<void>& job : jobs) job.Result();
}

TEST_F(Tasks, FailureNobodyAsksForIsLogged) {
  LoggedLines log;
  const Job<void> job = StartJob([] { throw std::runtime_error("unheard"); });
  RunUntil([&] { return job.IsComplete(); });
  const_cast<Job<void>&>(job) = StartJob([] {});
  RunUntil([&] { return !log.lines.empty(); });
  EXPECT_THAT(log.lines, ElementsAre(AllOf(HasSubstr("unheard"), HasSubstr("TasksTest.cpp:"))));
}

TEST_F(Tasks, ParallelForCoversAllAndRethrows) {
  std::vector<int> values(100'000);
  // Adds instead of assigning, so that an index visited twice would differ as well as one left
  // out.
  ParallelFor(values.size(), 1000, [&](size_t i) { values[i] += static_cast<int>(i % 7); });
  int64_t sum = 0;
  for (size_t i = 0; i < values.size(); ++i) sum += values[i] != static_cast<int>(i % 7);
  EXPECT_EQ(sum, 0);
  // With blocks of 1 there is one that begins at 50, so the throw is sure to happen.
  EXPECT_THROW(ParallelFor(100, 1,
                           [](size_t begin, size_t) {
                             if (begin == 50) throw std::runtime_error("half");
                           }),
               std::runtime_error);
  // An empty range makes no call, even with a block size of 0.
  ParallelFor(0, 0, [](size_t) { FAIL(); });
}

TEST_F(Tasks, MainThreadCallsRunInOrder) {
  LoggedLines lines;
  std::vector<int> order;
  StartJob([&] {
    for (int i = 0; i < 3; ++i)
      OnMainThread([&order, i] {
        order.push_back(i);
        if (i == 1) throw std::runtime_error("call failed");
        // A call queued by a running call waits for the next frame, so 9 comes after 2, which also
        // runs in spite of the error in call 1.
        if (i == 0) OnMainThread([&order] { order.push_back(9); });
      });
  }).Result();
  EXPECT_TRUE(order.empty());
  world.RunFrame(0.01);
  EXPECT_THAT(order, ElementsAre(0, 1, 2));
  world.RunFrame(0.01);
  EXPECT_THAT(order, ElementsAre(0, 1, 2, 9));
  EXPECT_EQ(lines.lines.size(), 1u);
}

Routine UseAlone(Semaphore* semaphore, int number, int frames, std::vector<int>* order) {
  // The place is given back when this local is destroyed, whether the routine ends or is stopped.
  const auto held = co_await semaphore->Take();
  order->push_back(number);
  for (int i = 0; i < frames; ++i) co_await NextFrame();
}

TEST_F(Tasks, SemaphoreServesFirstComeFirst) {
  Semaphore semaphore(1);
  std::vector<int> order;
  std::vector<RoutineHandle> handles;
  for (int i = 0; i < 5; ++i) handles.push_back(StartRoutine(UseAlone(&semaphore, i, 2, &order)));
  EXPECT_THAT(order, ElementsAre(0));
  handles[1].Stop();  // waiting
  handles[0].Stop();  // holding: 2 is let in
  // Number 2 has been given the place but has not run since. Stopping it must pass the place on to
  // 3, or nobody would get in again.
  handles[2].Stop();  // before it could go on
  for (int i = 0; i < 10; ++i) world.RunFrame(0.01);
  EXPECT_THAT(order, ElementsAre(0, 3, 4));
}

}  // namespace
