/*
 * Ends the process by force when shutting down takes too long. A thread sleeps until a signal or
 * StartDeadline wakes it, then waits for the destructor's `hasEnded` or the deadline, whichever is
 * first. The state is global because a signal handler gets no object, which is why there can be
 * only one guard at a time.
 */
#include "engine/app/ExitGuard.h"

#include <semaphore.h>
#include <unistd.h>

#include <atomic>
#include <csignal>

#include "engine/core/Log.h"
#include "engine/data/Preferences.h"

namespace engine {
namespace {

// Semaphores, because a signal handler may post them.
sem_t deadlineStarted, hasEnded;
std::atomic<bool> wasInterrupted = false;
std::atomic<time_t> deadlineBegan = 0;  // monotonic seconds

timespec Now() {
  timespec now{};
  clock_gettime(CLOCK_MONOTONIC, &now);
  return now;
}

void OnSignal(int signal) {
  // Closing a terminal may send SIGHUP twice: by the system, and by the shell.
  if (wasInterrupted.exchange(true) && signal != SIGHUP) _exit(128 + signal);
  sem_post(&deadlineStarted);
}

void Watch() {
  // A wait that a signal handler interrupts fails too, and is simply taken up again.
  while (sem_wait(&deadlineStarted) != 0) {
  }
  timespec deadline = Now();
  deadline.tv_sec += ExitGuard::kSecondsToEnd;
  while (sem_clockwait(&hasEnded, CLOCK_MONOTONIC, &deadline) != 0) {
    // Postpone only notes a time, which is read when the wait fails. If the deadline starts at
    // second 100 and is postponed at 110, the wait ends at 115, finds 125 and goes on. The maximum
    // below keeps an older note, or none, from shortening the deadline after an interruption.
    const time_t postponed = deadlineBegan + ExitGuard::kSecondsToEnd;
    if (errno == EINTR || postponed > deadline.tv_sec) {
      deadline.tv_sec = std::max(deadline.tv_sec, postponed);
      continue;
    }
    Log::Error("[Exit] The program has not shut down within {} s and is ended", ExitGuard::kSecondsToEnd);
    // _exit runs no destructors, so what is to be kept has to be written here.
    Preferences::Instance().Flush();
    _exit(1);
  }
}

}  // namespace

ExitGuard::ExitGuard() {
  // Before the thread and the handlers, which use the semaphores at once.
  sem_init(&deadlineStarted, 0, 0);
  sem_init(&hasEnded, 0, 0);
  wasInterrupted = false;
  deadlineBegan = 0;
  watcher_ = std::thread(Watch);
  std::signal(SIGINT, OnSignal);
  std::signal(SIGTERM, OnSignal);
  if (std::signal(SIGHUP, OnSignal) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);  // started by nohup
}

ExitGuard::~ExitGuard() {
  std::signal(SIGINT, SIG_DFL);
  std::signal(SIGTERM, SIG_DFL);
  std::signal(SIGHUP, SIG_DFL);
  sem_post(&hasEnded);
  // Wakes the watcher if no deadline was ever started; without it join would wait forever.
  // `hasEnded` is posted already, so its second wait returns at once.
  sem_post(&deadlineStarted);
  watcher_.join();
}

bool ExitGuard::WasInterrupted() const {
  return wasInterrupted;
}

void ExitGuard::StartDeadline() {
  sem_post(&deadlineStarted);
}

void ExitGuard::Postpone() {
  deadlineBegan = Now().tv_sec;
}

}  // namespace engine
