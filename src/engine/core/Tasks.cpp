#include "engine/core/Tasks.h"

#include "engine/core/Clock.h"
#include "engine/core/Event.h"
#include "engine/core/Log.h"
#include "engine/core/Routines.h"
#include "engine/core/Workers.h"

namespace engine {
namespace {

// Set before any other static object is made, which the main thread does.
[[gnu::init_priority(101)]] const std::thread::id kMainThread = std::this_thread::get_id();

constexpr size_t kMostThreads = 128;
constexpr double kStuckSeconds = 0.02;

std::atomic<bool> areJobsEnding = false;

class WorkerPool {
 public:
  ~WorkerPool() { Finish(); }

  // No jobs are taken from here on.
  void Finish() {
    areJobsEnding = true;
    std::deque<std::shared_ptr<detail::JobBase>> dropped;
    std::vector<std::thread> threads;
    {
      std::lock_guard lock(mutex_);
      dropped.swap(jobs_);
      threads.swap(threads_);
    }
    queued_.notify_all();
    for (std::thread& thread : threads) thread.join();
  }

  void Queue(std::shared_ptr<detail::JobBase> job) {
    std::lock_guard lock(mutex_);
    if (areJobsEnding) return;
    jobs_.push_back(std::move(job));
    if (idle_ >= jobs_.size())
      queued_.notify_one();
    else if (threads_.size() < Usual())
      AddThread();
    else
      AddWhenStuckLocked();
  }

  void AddWhenStuck() {
    std::lock_guard lock(mutex_);
    AddWhenStuckLocked();
  }

 private:
  static size_t Usual() { return std::max(4u, std::thread::hardware_concurrency()); }

  void AddThread() {
    threads_.emplace_back([this] { Run(); });
  }

  void AddWhenStuckLocked() {
    if (jobs_.empty() || idle_ > 0 || areJobsEnding || threads_.size() >= kMostThreads ||
        sinceTaken_.Seconds() < kStuckSeconds)
      return;
    sinceTaken_.Restart();
    AddThread();
  }

  void Run() {
    std::unique_lock lock(mutex_);
    while (true) {
      ++idle_;
      queued_.wait(lock, [this] { return areJobsEnding || !jobs_.empty(); });
      --idle_;
      if (areJobsEnding) return;
      std::shared_ptr<detail::JobBase> job = std::move(jobs_.front());
      jobs_.pop_front();
      sinceTaken_.Restart();
      lock.unlock();
      job->TryRun();
      job.reset();
      lock.lock();
    }
  }

  std::mutex mutex_;
  std::condition_variable queued_;
  std::deque<std::shared_ptr<detail::JobBase>> jobs_;
  std::vector<std::thread> threads_;
  size_t idle_ = 0;
  Stopwatch sinceTaken_;
};

WorkerPool& ThePool() {
  static WorkerPool pool;
  return pool;
}

struct MainThreadCalls {
  std::mutex mutex;
  std::vector<std::function<void()>> calls;
};
MainThreadCalls& TheCalls() {
  static auto& calls = *new MainThreadCalls;
  return calls;
}

std::vector<std::function<void()>> TakeCalls() {
  MainThreadCalls& queue = TheCalls();
  std::lock_guard lock(queue.mutex);
  return std::exchange(queue.calls, {});
}

}  // namespace

bool IsMainThread() {
  return std::this_thread::get_id() == kMainThread;
}

void OnMainThread(std::function<void()> call) {
  MainThreadCalls& queue = TheCalls();
  std::lock_guard lock(queue.mutex);
  queue.calls.push_back(std::move(call));
}

bool AreJobsEnding() {
  return areJobsEnding;
}

void Workers::Queue(std::shared_ptr<detail::JobBase> job) {
  if (!areJobsEnding) ThePool().Queue(std::move(job));
}
void Workers::AddWhenStuck() {
  ThePool().AddWhenStuck();
}
void Workers::RunMainThreadCalls() {
  for (const auto& call : TakeCalls()) {
    try {
      call();
    } catch (...) {
      detail::LogHandlerFailure(nullptr);
    }
  }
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
  } catch (const Cancelled&) {
  } catch (const std::exception& error) {
    Log::Error("[Task] Background work failed: {}", error.what());
  } catch (...) {
    Log::Error("[Task] Background work failed");
  }
}

void JobBase::Queue(const std::shared_ptr<JobBase>& job) {
  Workers::Queue(job);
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
