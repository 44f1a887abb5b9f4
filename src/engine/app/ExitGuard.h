#pragma once

#include <thread>

namespace engine {

// Takes SIGINT, SIGTERM and SIGHUP, and sees to it that the program ends even when a driver or an OpenXR run-time never
// returns. The first signal asks the program to end and starts a deadline; a second one ends it at once. One at a time.
class ExitGuard {
 public:
  static constexpr int kSecondsToEnd = 15;

  ExitGuard();
  ~ExitGuard();  // the program has shut down in time
  ExitGuard(const ExitGuard&) = delete;
  ExitGuard& operator=(const ExitGuard&) = delete;

  bool WasInterrupted() const;
  void StartDeadline();  // after it the preferences are saved, and the process ends with 1
  void Postpone();       // the deadline begins anew: the program is alive, and still has to finish something

 private:
  std::thread watcher_;
};

}  // namespace engine
