#include "engine/core/Clock.h"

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

void ClockControl::NextFrame(double seconds) {
  time_.realStep = static_cast<float>(seconds);
  time_.realNow += seconds;
  time_.step = static_cast<float>(seconds * time_.scale);
  time_.now += seconds * time_.scale;
  ++time_.frame;
}

}  // namespace engine
