#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/core/Clock.h"

namespace engine {

// Measures what frames cost the main thread. A frame counts its computing and all it waits for (locks, files, jobs),
// but not the time in which the thread was ready to run and other processes had the cores.
class FrameMeter {
 public:
  void BeginFrame();
  void EndFrame(std::span<const double> phaseMilliseconds);
  void Reset();

  // Milliseconds, since the last Reset.
  double Longest() const { return longest_; }
  double Mean() const { return frames_ ? sum_ / frames_ : 0; }
  // With a line for each phase, by the wall clock. Thousands of page faults in the longest frame mean that it waited
  // for the system's memory.
  std::string Describe() const;

 private:
  struct Sample {
    double wall = 0, computing = 0, queued = 0;  // milliseconds
    long waits = 0;                              // times that the thread gave up its core to wait
    long pageFaults = 0;
  };
  struct PhaseTimes {
    double sum = 0, worst = 0, inLongest = 0;
  };
  Sample Now() const;

  Stopwatch watch_;
  Sample begin_;
  int frames_ = 0;
  double sum_ = 0, longest_ = 0;
  long pageFaultsInLongest_ = 0;
  std::vector<PhaseTimes> phases_;
};

}  // namespace engine
