#pragma once

#include <chrono>
#include <thread>

namespace engine {

// Limits a loop's frame rate where neither a screen nor a headset does.
class FramePacer {
 public:
  explicit FramePacer(int framesPerSecond) : period_(std::chrono::nanoseconds(1'000'000'000 / framesPerSecond)) {}

  void Wait() {
    auto now = Source::now();
    next_ = std::max(next_ + period_, now);  // after a slow frame it starts afresh instead of catching up
    if (next_ - now <= period_) std::this_thread::sleep_until(next_);
  }

 private:
  using Source = std::chrono::steady_clock;
  std::chrono::nanoseconds period_;
  Source::time_point next_{};
};

}  // namespace engine
