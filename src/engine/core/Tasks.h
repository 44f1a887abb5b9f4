#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <stop_token>
#include <string>

namespace engine {

// Thrown where a cancelled job is awaited.
struct Cancelled : std::exception {
  const char* what() const noexcept override { return "cancelled"; }
};

// Background work. Jobs run on a pool of worker threads, may block, and take and give values.
// The main thread may wait for a job: a job must never wait for the main thread.
//
//   co_await OnWorker(job, token)    in a routine: gives the job's result, rethrows what it threw
//   StartJob(job) -> Job<T>          started now; IsComplete() can be looked at every frame,
//                                    Result() waits and rethrows; Then(next) stays on the worker
//   ParallelFor(count, grain, body)  on all cores, returns when done; usable inside a job
//
// Semaphore is first come, first served, and awaited in routines: `auto held = co_await semaphore.Take();`

// Runs `call` on the main thread, in the order given, at the start of its next frame. Any thread.
void OnMainThread(std::function<void()> call);
bool IsMainThread();

}  // namespace engine
