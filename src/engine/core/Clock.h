#pragma once

#include <chrono>
#include <cstdint>

namespace engine {

// The time of the running frame, fixed within it, in seconds. Main thread.
class Clock {
 public:
  static double Now();      // game time since the start: scaled
  static float Step();      // game time since the last frame
  static double RealNow();  // unscaled
  static float RealStep();
  static uint64_t Frame();  // number of the frame, from 1
  static float Scale();
  static void SetScale(float scale);
};

// Real time since its making, on any thread.
class Stopwatch {
 public:
  double Seconds() const { return std::chrono::duration<double>(Source::now() - start_).count(); }
  double Milliseconds() const { return Seconds() * 1000; }
  void Restart() { start_ = Source::now(); }

 private:
  using Source = std::chrono::steady_clock;
  Source::time_point start_ = Source::now();
};

}  // namespace engine
