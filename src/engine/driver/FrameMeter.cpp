/*
 * Works out what a frame cost the main thread by comparing two samples of its clocks and counters.
 * BeginFrame stores the first; EndFrame takes the second, adds the cost to the running totals and
 * remembers the phases of the longest frame. Describe prints those totals as a table, so the two
 * calls must come in pairs and on the same thread.
 */
#include "engine/driver/FrameMeter.h"

#include <fcntl.h>
#include <sys/resource.h>
#include <unistd.h>

#include <cstdio>
#include <ctime>

namespace engine {
namespace {

// In the order of the values given to EndFrame: Describe pairs them by position, so there must be
// no more than these twelve.
constexpr const char* kPhases[] = {"calls",       "devices", "physics",       "start",  "update",       "routines",
                                   "late update", "layout",  "before render", "render", "end of frame", "clean"};

// How long the main thread has stood in the scheduler's run queue; 0 where the kernel doesn't say.
double QueuedMilliseconds() {
  // Opened once and bound to the thread that makes the first call. Reading from offset 0 fetches
  // fresh figures each time; if the file can't be opened, the read fails and the result is 0.
  static const int file = open("/proc/thread-self/schedstat", O_RDONLY | O_CLOEXEC);
  char text[96] = {};
  unsigned long long nanoseconds = 0;
  if (pread(file, text, sizeof text - 1, 0) <= 0 || std::sscanf(text, "%*u %llu", &nanoseconds) != 1) return 0;
  return static_cast<double>(nanoseconds) / 1e6;
}

}  // namespace

FrameMeter::Sample FrameMeter::Now() const {
  Sample sample;
  do {  // again when the thread lost its core in between: the two clocks must agree
    sample.queued = QueuedMilliseconds();
    sample.wall = watch_.Milliseconds();
  } while (sample.queued != QueuedMilliseconds());
  timespec computing{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &computing);
  sample.computing = static_cast<double>(computing.tv_sec) * 1e3 + static_cast<double>(computing.tv_nsec) / 1e6;
  rusage usage{};
  getrusage(RUSAGE_THREAD, &usage);
  sample.waits = usage.ru_nvcsw;
  sample.pageFaults = usage.ru_minflt + usage.ru_majflt;
  return sample;
}

void FrameMeter::BeginFrame() {
  begin_ = Now();
}

void FrameMeter::EndFrame(std::span<const double> phaseMilliseconds) {
  const Sample end = Now();
  double taken = end.computing - begin_.computing;
  // Computing time leaves out waits, so a frame that waited counts its wall time less its queued
  // time. With 6 ms computed, 20 ms by the wall and 3 ms queued, it took 17 ms.
  if (end.waits != begin_.waits) taken = std::max(taken, (end.wall - begin_.wall) - (end.queued - begin_.queued));
  phases_.resize(phaseMilliseconds.size());
  for (size_t i = 0; i < phases_.size(); i++) {
    phases_[i].sum += phaseMilliseconds[i];
    phases_[i].worst = std::max(phases_[i].worst, phaseMilliseconds[i]);
    // Must precede the update of longest_ below, or no frame would count as a new longest.
    if (taken > longest_) phases_[i].inLongest = phaseMilliseconds[i];
  }
  if (taken > longest_) pageFaultsInLongest_ = end.pageFaults - begin_.pageFaults;
  longest_ = std::max(longest_, taken);
  sum_ += taken;
  frames_++;
}

void FrameMeter::Reset() {
  phases_.clear();
  frames_ = 0;
  sum_ = longest_ = 0;
  pageFaultsInLongest_ = 0;
}

std::string FrameMeter::Describe() const {
  std::string text =
      fmt::format("{:<14}{:>9}{:>9}{:>12}  ms over {} frames\n", "", "mean", "worst", "in longest", frames_);
  for (size_t i = 0; i < phases_.size(); i++)
    text += fmt::format("{:<14}{:>9.3f}{:>9.3f}{:>12.3f}\n", kPhases[i], phases_[i].sum / frames_, phases_[i].worst,
                        phases_[i].inLongest);
  return text + fmt::format("{:<14}{:>9.3f}{:>9.3f}, with {} page faults\n", "whole frame", Mean(), longest_,
                            pageFaultsInLongest_);
}

}  // namespace engine
