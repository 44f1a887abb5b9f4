#include "engine/core/Tasks.h"

#include <fcntl.h>
#include <semaphore.h>
#include <unistd.h>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Routines.h"
#include "engine/core/Workers.h"

namespace engine {
namespace {

// Set before any other static object is made, which the main thread does.
[[gnu::init_priority(101)]] const std::thread::id kMainThread = std::this_thread::get_id();

constexpr size_t kMostThreads = 128;
constexpr auto kLookTime = std::chrono::milliseconds(5);

std::atomic<bool> areJobsEnding = false;

// Whether the thread is blocked, rather than running or waiting for a core.
bool IsBlocked(pid_t thread) {
  char text[128];  // "17 (name) S …"
  const int file = open(fmt::format("/proc/self/task/{}/stat", thread).c_str(), O_RDONLY | O_CLOEXEC);
  if (file < 0) return false;
  const ssize_t size = read(file, text, sizeof text);
  close(file);
  const std::string_view status(text, static_cast<size_t>(std::max<ssize_t>(size, 0)));
  const size_t name = status.rfind(") ");
  return name != status.npos && name + 2 < status.size() && status[name + 2] != 'R';
}

// Where idle workers sleep. Unlike with a condition variable, waking one never waits for those woken before to get a
// core, which on a busy machine holds the main thread up for frames. Calls are made with the pool's mutex held.
class Sleepers {
 public:
  Sleepers() { sem_init(&wakeUps_, 0, 0); }
  ~Sleepers() { sem_destroy(&wakeUps_); }

  void Sleep(std::unique_lock<std::mutex>& lock) {
    ++unclaimed_;
    lock.unlock();
    while (sem_wait(&wakeUps_) != 0) continue;  // a signal came
    lock.lock();
  }

  bool SleepFor(std::unique_lock<std::mutex>& lock, std::chrono::nanoseconds time) {  // false: the time has run out
    ++unclaimed_;
    do {
      const std::chrono::nanoseconds end = std::chrono::steady_clock::now().time_since_epoch() + time;
      const timespec until{end.count() / 1'000'000'000, end.count() % 1'000'000'000};
      lock.unlock();
      const bool wasWoken = sem_clockwait(&wakeUps_, CLOCK_MONOTONIC, &until) == 0;
      lock.lock();
      if (wasWoken) return true;
    } while (unclaimed_ == 0);  // its wake-up is on its way
    --unclaimed_;
    return false;
  }

  // Releases the mutex first: whoever is woken may take the caller's core.
  void WakeAndUnlock(std::unique_lock<std::mutex>& lock, size_t most) {
    const size_t count = std::min(most, unclaimed_);
    unclaimed_ -= count;
    lock.unlock();
    for (size_t i = 0; i < count; ++i) sem_post(&wakeUps_);
  }

 private:
  sem_t wakeUps_;
  size_t unclaimed_ = 0;  // sleepers for whom no wake-up is posted
};

// Jobs may block for long, as transfers do, and others compute. So as many jobs run as there are cores, not
// counting those that are blocked. While jobs wait for a core, one idle worker looks after them.
class WorkerPool {
 public:
  ~WorkerPool() { Finish(); }

  // Waits for running jobs; the others are dropped.
  void Finish() {
    areJobsEnding = true;
    std::deque<std::shared_ptr<detail::JobBase>> dropped;
    std::deque<Worker> workers;
    {
      std::unique_lock lock(mutex_);
      dropped.swap(jobs_);
      workers.swap(workers_);
      sleepers_.WakeAndUnlock(lock, kMostThreads);
    }
    for (Worker& worker : workers) worker.thread.join();
  }

  void Queue(std::shared_ptr<detail::JobBase> job) {
    std::unique_lock lock(mutex_);
    if (areJobsEnding) return;
    jobs_.push_back(std::move(job));
    EngageNextAndUnlock(lock);
  }

  void SetHeld(bool on) {
    std::unique_lock lock(mutex_);
    isHeld_ = on;
    if (!areJobsEnding) EngageNextAndUnlock(lock);
  }

  bool HasJobs() {
    std::lock_guard lock(mutex_);
    return !jobs_.empty() || workers_.size() > idle_;
  }

 private:
  struct Worker {
    std::thread thread;
    pid_t id = 0;  // once it runs
    bool isIdle = true;
    bool isBlocked = false;  // when last looked at
  };

  // All below with the mutex held.

  size_t FreeCores() const {
    static const size_t cores = std::max(4u, std::thread::hardware_concurrency());
    return isHeld_ ? 0 : cores - std::min(cores, workers_.size() - idle_ - blocked_);
  }

  // One worker for the next job, who engages another when it takes it.
  void EngageNextAndUnlock(std::unique_lock<std::mutex>& lock) {
    if (!jobs_.empty() && idle_ == 0) AddWorker();
    sleepers_.WakeAndUnlock(lock, !jobs_.empty() && (FreeCores() > 0 || !isWatched_) ? 1 : 0);
  }

  void AddWorker() {
    if (workers_.size() == kMostThreads) return;
    Worker& worker = workers_.emplace_back();
    try {
      worker.thread = std::thread([this, &worker] { Run(worker); });
      ++idle_;
    } catch (const std::system_error&) {  // the system has no more: the jobs wait for the others
      workers_.pop_back();
      if (workers_.empty()) throw;
    }
  }

  void Run(Worker& worker) {
    std::unique_lock lock(mutex_);
    worker.id = gettid();
    while (true) {
      AwaitJob(lock);
      --idle_;
      if (areJobsEnding) return;
      worker.isIdle = false;
      std::shared_ptr<detail::JobBase> job = std::move(jobs_.front());
      jobs_.pop_front();
      EngageNextAndUnlock(lock);
      job->TryRun();
      job.reset();
      lock.lock();
      SetBlocked(worker, false);
      worker.isIdle = true;
      ++idle_;
    }
  }

  void AwaitJob(std::unique_lock<std::mutex>& lock) {
    while (!areJobsEnding && (jobs_.empty() || FreeCores() == 0)) {
      if (jobs_.empty() || isWatched_) {
        sleepers_.Sleep(lock);
        continue;
      }
      isWatched_ = true;
      if (!sleepers_.SleepFor(lock, kLookTime)) FindBlocked();
      isWatched_ = false;
    }
  }

  void FindBlocked() {
    for (Worker& worker : workers_)
      if (!worker.isIdle) SetBlocked(worker, IsBlocked(worker.id));
  }

  void SetBlocked(Worker& worker, bool isBlocked) {
    if (worker.isBlocked != isBlocked) blocked_ += isBlocked ? 1 : -1;
    worker.isBlocked = isBlocked;
  }

  std::mutex mutex_;
  Sleepers sleepers_;
  std::deque<std::shared_ptr<detail::JobBase>> jobs_;
  std::deque<Worker> workers_;
  size_t idle_ = 0;
  size_t blocked_ = 0;
  bool isHeld_ = false;
  bool isWatched_ = false;  // a worker looks every now and then whether another one is blocked
};

WorkerPool& ThePool() {
  static WorkerPool pool;
  return pool;
}

struct MainThreadCall {
  std::function<void()> run;
  Origin origin;
};
struct MainThreadCalls {
  std::mutex mutex;
  std::vector<MainThreadCall> calls;
};
MainThreadCalls& TheCalls() {
  static auto& calls = *new MainThreadCalls;
  return calls;
}

std::vector<MainThreadCall> TakeCalls() {
  MainThreadCalls& queue = TheCalls();
  std::lock_guard lock(queue.mutex);
  return std::exchange(queue.calls, {});
}

// While an exception is being handled.
void LogFailure(std::string_view what, const Origin& origin) {
  try {
    throw;
  } catch (const Cancelled&) {
  } catch (...) {
    const std::string_view file = origin.file_name();
    Log::Failure(fmt::format("[Task] {} of {}:{}", what, file.substr(file.rfind('/') + 1), origin.line()));
  }
}

}  // namespace

bool IsMainThread() {
  return std::this_thread::get_id() == kMainThread;
}

void OnMainThread(std::function<void()> call, Origin origin) {
  MainThreadCalls& queue = TheCalls();
  std::lock_guard lock(queue.mutex);
  queue.calls.push_back({std::move(call), origin});
}

bool AreJobsEnding() {
  return areJobsEnding;
}

void Workers::RunMainThreadCalls() {
  for (const MainThreadCall& call : TakeCalls()) {
    try {
      call.run();
    } catch (...) {
      LogFailure("A call for the main thread", call.origin);
    }
  }
}
bool Workers::HasJobs() {
  return ThePool().HasJobs();
}
void Workers::SetHeld(bool on) {
  ThePool().SetHeld(on);
}
void Workers::DropMainThreadCalls() {
  TakeCalls();
}
void Workers::Finish() {
  ThePool().Finish();
  DropMainThreadCalls();
  areJobsEnding = false;
}

namespace detail {

JobBase::~JobBase() {
  if (!error_ || errorSeen_) return;
  try {
    std::rethrow_exception(error_);
  } catch (...) {
    LogFailure("Background work", origin_);
  }
}

void JobBase::Queue(const std::shared_ptr<JobBase>& job) {
  if (!areJobsEnding) ThePool().Queue(job);
}

bool JobBase::TryRun() {
  if (taken_.exchange(true)) return false;
  std::exception_ptr error;
  try {
    if (cancel_.stop_requested()) throw Cancelled();
    Compute();
  } catch (...) {
    error = std::current_exception();
  }
  std::vector<std::function<void()>> calls;
  {
    std::lock_guard lock(mutex_);
    error_ = error;
    complete_.store(true, std::memory_order_release);
    calls.swap(whenComplete_);
  }
  completed_.notify_all();
  for (const auto& call : calls) call();
  return true;
}

void JobBase::Wait() {
  if (IsComplete()) return;
  if (earlier_) earlier_->Wait();
  if (TryRun()) return;
  std::unique_lock lock(mutex_);
  completed_.wait(lock, [this] { return IsComplete(); });
}

void JobBase::WhenComplete(std::function<void()> call) {
  {
    std::lock_guard lock(mutex_);
    if (!IsComplete()) {
      whenComplete_.push_back(std::move(call));
      return;
    }
  }
  call();
}

void JobBase::RunAfter(const std::shared_ptr<JobBase>& earlier) {
  earlier_ = earlier;
  earlier->WhenComplete([self = shared_from_this()] { Queue(self); });
}

void JobBase::WakeWhenComplete(uint64_t routine) {
  WhenComplete([routine] {
    OnMainThread([routine] {
      Routines::Wake(routine);
      Routines::RunWoken();
    });
  });
}

void JobBase::Rethrow() {
  if (!error_) return;
  errorSeen_ = true;
  std::rethrow_exception(error_);
}

void ParallelRanges(size_t count, size_t grain, const std::function<void(size_t, size_t)>& body) {
  grain = std::max<size_t>(grain, 1);
  const size_t pieces = (count + grain - 1) / grain;
  const size_t helpers = std::min<size_t>(pieces, std::max(1u, std::thread::hardware_concurrency()));
  std::atomic<size_t> next = 0;
  const auto work = [&] {
    for (size_t piece = next++; piece < pieces; piece = next++)
      body(piece * grain, std::min(count, (piece + 1) * grain));
  };
  std::vector<Job<void>> jobs;
  for (size_t i = 1; i < helpers; ++i) jobs.push_back(StartJob(work));
  std::exception_ptr error;
  try {
    work();
  } catch (...) {
    error = std::current_exception();
    next = pieces;
  }
  for (auto& job : jobs) {
    try {
      job.Result();
    } catch (...) {
      if (!error) error = std::current_exception();
    }
  }
  if (error) std::rethrow_exception(error);
}

}  // namespace detail
}  // namespace engine
