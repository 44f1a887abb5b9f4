#pragma once

#include <coroutine>
#include <cstdint>
#include <functional>

namespace engine {

class Object;

// A frame-driven coroutine of the main thread, started with Component::StartRoutine or
// StartRoutine(routine) for one that nothing but its handle ends. Parameters are taken by value, and
// a capturing lambda must not be one. One that throws is logged and ends alone.
//
//   Routine Panel::Open(std::string title) {
//     co_await NextFrame();
//     co_await Until([this] { return ready_; });
//     int count = co_await Count(4);               // another routine that gives a value: Task<int>
//     auto job = [title] { return Load(title); };
//     auto data = co_await OnWorker(job, cancel);  // engine/core/Tasks.h: resumes here on the main thread
//   }
class Routine;
template <class T = void>
class Task;

// Tells of a started routine and stops it. Copied freely, good after the routine's end.
class RoutineHandle {
 public:
  bool IsRunning() const;
  void Stop();  // harmless when it has ended
  explicit operator bool() const { return IsRunning(); }

 private:
  friend class Routines;
  uint64_t key_ = 0;
};

RoutineHandle StartRoutine(Routine routine);

// Waits, to be co_awaited in a Routine or Task:
//   NextFrame()  EndOfFrame()  Seconds(gameSeconds)  RealSeconds(seconds)  Until(test)  Finished(handle)

}  // namespace engine
