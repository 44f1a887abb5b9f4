#pragma once

#include <coroutine>
#include <cstddef>
#include <cstdint>
#include <exception>
#include <functional>
#include <optional>
#include <type_traits>
#include <utility>

#include "engine/core/Clock.h"
#include "engine/core/Object.h"

namespace engine {

class Component;

// A frame-driven coroutine of the main thread, started with Component::StartRoutine or
// StartRoutine(routine) for one that nothing but its handle ends. Parameters are taken by value, and
// a capturing lambda must not be one. One that throws is logged and ends alone.
//
//   Routine Panel::Open(std::string title) {
//     co_await NextFrame();
//     co_await Until([this] { return ready_; });
//     int count = co_await Count(4);               // another routine that gives a value: Task<int>
//     auto job = [title] { return Load(title); };
//     auto data = co_await StartJob(job, cancel);  // engine/core/Tasks.h: resumes here on the main thread
//   }
//
// Never co_await inside a braced initialiser: the compiler loses what was built when the routine is
// stopped there. Store the value first.
template <class T = void>
class Task;
using Routine = Task<>;

// Refers to a started routine, to stop it or to ask whether it still runs. May be copied, and outlive the routine.
class RoutineHandle {
 public:
  bool IsRunning() const;
  void Stop();  // harmless when it has ended
  explicit operator bool() const { return IsRunning(); }
  friend bool operator==(RoutineHandle, RoutineHandle) = default;

 private:
  friend class Routines;
  uint64_t key_ = 0;
};

RoutineHandle StartRoutine(Routine routine);

namespace detail {

// What runs next in a started routine: the innermost of the tasks that await each other.
struct RoutineState {
  std::coroutine_handle<> next;
  const uint64_t* self = nullptr;  // see PromiseBase::self, of `next`
  bool waits = false;
  uint64_t key = 0;
};

class PromiseBase {
 public:
  std::suspend_always initial_suspend() noexcept { return {}; }
  auto final_suspend() noexcept {
    struct Return {
      bool await_ready() noexcept { return false; }
      void await_suspend(std::coroutine_handle<>) noexcept {
        promise.state->next = promise.caller;
        promise.state->self = promise.callerSelf;
      }
      void await_resume() noexcept {}
      PromiseBase& promise;
    };
    return Return{*this};
  }
  void unhandled_exception() { error = std::current_exception(); }

  static void* operator new(size_t size);
  static void operator delete(void* memory, size_t size);

  RoutineState* state = nullptr;
  std::coroutine_handle<> caller;  // resumed when this one has ended
  const uint64_t* callerSelf = nullptr;
  // The key of the object whose member function this is, or 0: a routine never resumes in a dead object.
  uint64_t self = 0;
  std::exception_ptr error;
};

template <class T>
class Promise : public PromiseBase {
 public:
  template <class U>
  void return_value(U&& given) {
    value.emplace(std::forward<U>(given));
  }
  T Take() { return std::move(*value); }
  std::optional<T> value;
};
template <>
class Promise<void> : public PromiseBase {
 public:
  void return_void() {}
  void Take() {}
};

}  // namespace detail

// A routine that gives a T to the one that awaits it.
template <class T>
class [[nodiscard]] Task {
 public:
  struct promise_type : detail::Promise<T> {
    promise_type() = default;
    template <class Self, class... Parameters>
    explicit promise_type(Self& object, Parameters&...) {
      if constexpr (std::is_base_of_v<Object, Self>) this->self = object.Key();
    }
    Task get_return_object() { return Task(std::coroutine_handle<promise_type>::from_promise(*this)); }
  };

  Task(Task&& other) noexcept : frame_(std::exchange(other.frame_, nullptr)) {}
  Task& operator=(Task&& other) noexcept {
    std::swap(frame_, other.frame_);
    return *this;
  }
  ~Task() {
    if (frame_) frame_.destroy();
  }

  // Awaiting runs it at once, within the awaiting routine; what it throws comes out here.
  bool await_ready() const noexcept { return false; }
  template <class Caller>
  void await_suspend(std::coroutine_handle<Caller> caller) {
    auto& promise = frame_.promise();
    detail::RoutineState* state = caller.promise().state;
    promise.state = state;
    promise.caller = caller;
    promise.callerSelf = &caller.promise().self;
    state->next = frame_;
    state->self = &promise.self;
  }
  T await_resume() {
    if (frame_.promise().error) std::rethrow_exception(frame_.promise().error);
    return frame_.promise().Take();
  }

 private:
  friend class Routines;
  explicit Task(std::coroutine_handle<promise_type> frame) : frame_(frame) {}
  std::coroutine_handle<promise_type> frame_;
};

namespace detail {

enum class WaitKind { NextFrame, EndOfFrame, Seconds, RealSeconds, Until, Finished };

struct Wait {
  WaitKind kind;
  double seconds = 0;
  uint64_t routine = 0;
  bool await_ready() const { return false; }
  template <class Promise>
  void await_suspend(std::coroutine_handle<Promise> caller) {
    Suspend(*caller.promise().state);
  }
  void await_resume() const {}
  void Suspend(RoutineState& state) const;
};

struct UntilWait {
  std::function<bool()> test;
  std::exception_ptr error = nullptr;  // what the test threw
  bool await_ready() const { return test(); }
  template <class Promise>
  void await_suspend(std::coroutine_handle<Promise> caller) {
    Suspend(*caller.promise().state);
  }
  void await_resume() const {
    if (error) std::rethrow_exception(error);
  }
  void Suspend(RoutineState& state);
};

// Resumes a suspended routine in the next phase of the frame that runs routines, not within this call. Harmless when
// the routine has ended.
void WakeRoutine(uint64_t key);

}  // namespace detail

// Waits, to be co_awaited in a Routine or Task.
inline detail::Wait NextFrame() {
  return {detail::WaitKind::NextFrame};
}
inline detail::Wait EndOfFrame() {
  return {detail::WaitKind::EndOfFrame};
}
// Game time; zero or less waits for the next frame.
inline detail::Wait Seconds(double seconds) {
  return {detail::WaitKind::Seconds, seconds};
}
inline detail::Wait RealSeconds(double seconds) {
  return {detail::WaitKind::RealSeconds, seconds};
}
// Continues at once if the test holds already; else the test runs once a frame.
inline detail::UntilWait Until(std::function<bool()> test) {
  return {std::move(test)};
}
detail::Wait Finished(RoutineHandle routine);

// Cuts long work of the main thread into time slices: one for each frame.
//   TimeSlice slice(4);
//   for (Part& part : parts) { Build(part); co_await slice; }
class TimeSlice {
 public:
  explicit TimeSlice(double milliseconds) : milliseconds_(milliseconds) {}
  bool IsSpent() const;
  void Restart();
  static uint64_t SpentCount();  // grows while sliced work goes on
  // For repeatable runs: each look at a slice uses up a fixed part of it, on any machine.
  static void SetCounted(bool on);

  bool await_ready() const { return !IsSpent(); }
  template <class Promise>
  void await_suspend(std::coroutine_handle<Promise> caller) {
    waited_ = true;
    NextFrame().await_suspend(caller);
  }
  void await_resume() {
    if (std::exchange(waited_, false)) Restart();
  }

 private:
  double milliseconds_;
  Stopwatch watch_;
  mutable int looks_ = 0;
  bool waited_ = false;
};

}  // namespace engine
