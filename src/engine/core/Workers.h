#pragma once

namespace engine {

// The threads behind StartJob and the queue behind OnMainThread.
class Workers {
 public:
  static void RunMainThreadCalls();
  static bool HasJobs();  // running or queued
  static void DropMainThreadCalls();
  // At the end of the program: waits for running jobs and drops all others, with what they hand to the main
  // thread. Later jobs start new threads.
  static void Finish();
};

}  // namespace engine
