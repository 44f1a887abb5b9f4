#pragma once

#include <atomic>
#include <condition_variable>
#include <coroutine>
#include <cstddef>
#include <deque>
#include <exception>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <source_location>
#include <stop_token>
#include <type_traits>
#include <vector>

#include "engine/core/Routine.h"

namespace engine {

// Thrown where a cancelled job is awaited.
struct Cancelled : std::exception {
  const char* what() const noexcept override { return "cancelled"; }
};

// Where a job or call was given, for the log.
using Origin = std::source_location;

// Runs `call` on the main thread, in the order given, at the start of its next frame. Any thread.
void OnMainThread(std::function<void()> call, Origin origin = Origin::current());
bool IsMainThread();
// True while the program ends: jobs that may take long, such as transfers, then give up.
bool AreJobsEnding();

namespace detail {

class JobBase : public std::enable_shared_from_this<JobBase> {
 public:
  JobBase(std::stop_token cancel, Origin origin) : cancel_(std::move(cancel)), origin_(origin) {}
  virtual ~JobBase();  // logs a failure that was never rethrown

  static void Queue(const std::shared_ptr<JobBase>& job);
  bool IsComplete() const { return complete_.load(std::memory_order_acquire); }
  void Wait();    // runs it here if no worker has taken it yet
  bool TryRun();  // false if it was taken already
  void RunAfter(const std::shared_ptr<JobBase>& earlier);
  void WakeWhenComplete(uint64_t routine);
  void Rethrow();

 protected:
  virtual void Compute() = 0;

 private:
  void WhenComplete(std::function<void()> call);

  std::stop_token cancel_;
  Origin origin_;
  std::shared_ptr<JobBase> earlier_;  // this one runs after it
  std::atomic<bool> taken_ = false;
  std::atomic<bool> complete_ = false;
  std::mutex mutex_;
  std::condition_variable completed_;
  std::vector<std::function<void()>> whenComplete_;
  std::exception_ptr error_;
  bool errorSeen_ = false;
};

template <class T>
class JobOf : public JobBase {
 public:
  using JobBase::JobBase;
  T Take() {
    Rethrow();
    if constexpr (!std::is_void_v<T>) return std::move(*value_);
  }

 protected:
  std::optional<std::conditional_t<std::is_void_v<T>, bool, T>> value_;
};

template <class T, class Function>
class JobRun final : public JobOf<T> {
 public:
  JobRun(Function function, std::stop_token cancel, Origin origin)
      : JobOf<T>(std::move(cancel), origin), function_(std::move(function)) {}

 private:
  void Compute() override {
    const auto release = std::unique_ptr<std::optional<Function>, void (*)(std::optional<Function>*)>(
        &function_, [](auto* function) { function->reset(); });
    if constexpr (std::is_void_v<T>)
      (*function_)();
    else
      this->value_.emplace((*function_)());
  }
  std::optional<Function> function_;
};

}  // namespace detail

// Background work that was started. Jobs run on a pool of worker threads, may block, and take and give
// values; they never wait for the main thread, so that it may wait for them. Copies are the same job.
template <class T>
class Job {
 public:
  bool IsComplete() const { return state_->IsComplete(); }  // also after a failure
  // Waits if need be, and hands the value over: ask once. Throws what the job threw.
  T Result() {
    state_->Wait();
    return state_->Take();
  }
  // Goes on with the value, still on a worker.
  template <class Next>
  auto Then(Next next, Origin origin = Origin::current()) {
    auto run = [state = state_, next = std::move(next)]() mutable {
      if constexpr (std::is_void_v<T>) {
        state->Take();
        return next();
      } else {
        return next(state->Take());
      }
    };
    using Run = decltype(run);
    using Given = std::invoke_result_t<Run&>;
    auto following = std::make_shared<detail::JobRun<Given, Run>>(std::move(run), std::stop_token(), origin);
    following->RunAfter(state_);
    return Job<Given>(std::move(following));
  }

  // In a routine: `auto data = co_await StartJob(work, cancel);` resumes on the main thread with the value, or
  // throws. Give `work` a name before: no lambda within the co_await.
  bool await_ready() const { return IsComplete(); }
  template <class Promise>
  void await_suspend(std::coroutine_handle<Promise> caller) {
    detail::RoutineState& routine = *caller.promise().state;
    routine.waits = true;
    state_->WakeWhenComplete(routine.key);
  }
  T await_resume() { return state_->Take(); }

  explicit Job(std::shared_ptr<detail::JobOf<T>> state) : state_(std::move(state)) {}

 private:
  std::shared_ptr<detail::JobOf<T>> state_;
};

// A job whose token is cancelled before it begins throws Cancelled; later ones must look themselves.
template <class Function>
auto StartJob(Function function, std::stop_token cancel = {}, Origin origin = Origin::current()) {
  using Given = std::invoke_result_t<Function&>;
  auto state = std::make_shared<detail::JobRun<Given, Function>>(std::move(function), std::move(cancel), origin);
  detail::JobBase::Queue(state);
  return Job<Given>(std::move(state));
}

namespace detail {
void ParallelRanges(size_t count, size_t grain, const std::function<void(size_t, size_t)>& body);
}

// Calls body(index), or body(begin, end), for all of 0..count on all cores, `grain` at a time. Returns
// when done; rethrows the first failure. On any thread, inside a job too.
template <class Body>
void ParallelFor(size_t count, size_t grain, Body&& body) {
  detail::ParallelRanges(count, grain, [&](size_t begin, size_t end) {
    if constexpr (std::is_invocable_v<Body&, size_t, size_t>)
      body(begin, end);
    else
      for (size_t i = begin; i < end; ++i) body(i);
  });
}

// Lets a number of routines at a time through, first come, first served:
//   auto held = co_await semaphore.Take();   // until `held` ends or is released
// With a token, to be cancelled on the main thread, the wait then ends with Cancelled.
class Semaphore {
  struct State;

 public:
  explicit Semaphore(int free) : state_(std::make_shared<State>()) { state_->free = free; }

  class Hold {
   public:
    explicit Hold(std::shared_ptr<State> state) : state_(std::move(state)) {}
    Hold(Hold&& other) noexcept = default;
    Hold& operator=(Hold&& other) noexcept {
      std::swap(state_, other.state_);
      return *this;
    }
    ~Hold() { Release(); }
    void Release() {
      if (state_) std::exchange(state_, nullptr)->Release();
    }

   private:
    std::shared_ptr<State> state_;
  };

  class Wait {
   public:
    Wait(std::shared_ptr<State> state, std::stop_token cancel) : state_(std::move(state)), cancel_(std::move(cancel)) {}
    Wait(const Wait&) = delete;
    Wait& operator=(const Wait&) = delete;
    ~Wait() {
      if (isGranted_)
        state_->Release();
      else
        std::erase(state_->waiting, this);
    }
    bool await_ready() {
      if (cancel_.stop_requested()) return true;
      isGranted_ = state_->free > 0;
      state_->free -= isGranted_;
      return isGranted_;
    }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> caller) {
      caller.promise().state->waits = true;
      routine_ = caller.promise().state->key;
      state_->waiting.push_back(this);
      whenCancelled_.emplace(cancel_, [this] {
        if (std::erase(state_->waiting, this) > 0) detail::WakeRoutine(routine_);
      });
    }
    Hold await_resume() {
      if (!isGranted_) throw Cancelled();
      isGranted_ = false;
      return Hold(state_);
    }

   private:
    friend struct State;
    std::shared_ptr<State> state_;
    std::stop_token cancel_;
    std::optional<std::stop_callback<std::function<void()>>> whenCancelled_;
    uint64_t routine_ = 0;
    bool isGranted_ = false;
  };
  Wait Take(std::stop_token cancel = {}) { return Wait(state_, std::move(cancel)); }

 private:
  struct State {
    void Release() {
      if (waiting.empty()) {
        ++free;
        return;
      }
      Wait* next = waiting.front();
      waiting.pop_front();
      next->isGranted_ = true;
      detail::WakeRoutine(next->routine_);
    }
    int free = 0;
    std::deque<Wait*> waiting;
  };
  std::shared_ptr<State> state_;
};

}  // namespace engine
