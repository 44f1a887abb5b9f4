#include "engine/core/Clock.h"

#include <algorithm>

#include "engine/core/ClockControl.h"

namespace engine {
namespace {

struct Time {
  double now = 0, realNow = 0;
  float step = 0, realStep = 0, scale = 1;
  uint64_t frame = 0;
} time_;

}  // namespace

double Clock::Now() {
  return time_.now;
}
float Clock::Step() {
  return time_.step;
}
double Clock::RealNow() {
  return time_.realNow;
}
float Clock::RealStep() {
  return time_.realStep;
}
uint64_t Clock::Frame() {
  return time_.frame;
}
float Clock::Scale() {
  return time_.scale;
}
void Clock::SetScale(float scale) {
  time_.scale = std::max(scale, 0.0f);
}

void ClockControl::Reset() {
  time_ = {};
}

// What moves by steps must not leap when the program was held up, but times that are measured include the delay.
void ClockControl::NextFrame(double seconds) {
  constexpr double kLongestStep = 0.25;
  const double step = std::min(seconds, kLongestStep);
  time_.realNow += seconds;
  time_.realStep = static_cast<float>(step);
  time_.step = static_cast<float>(step * time_.scale);
  time_.now += step * time_.scale;
  ++time_.frame;
}

}  // namespace engine
