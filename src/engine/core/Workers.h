#pragma once

namespace engine {

// The threads behind StartJob and the queue behind OnMainThread.
class Workers {
 public:
  static void RunMainThreadCalls();
  static bool HasJobs();  // running or queued
  // While held, no worker begins a job; whoever asks for its result still runs it. For repeatable runs.
  static void SetHeld(bool on);
  static void DropMainThreadCalls();
  // At the end of the program: waits for running jobs and drops all others, with what they hand to the main
  // thread. Later jobs start new threads.
  static void Finish();
};

}  // namespace engine
