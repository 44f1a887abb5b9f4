#include "engine/core/Routines.h"

namespace engine {
namespace {

constexpr double kMillisecondsOfALook = 0.01;
bool areCounted = false;
uint64_t slicesSpent = 0;

}  // namespace

double TimeSlice::UsedMilliseconds() const {
  const double used = areCounted ? ++looks_ * kMillisecondsOfALook : watch_.Milliseconds();
  if (used >= milliseconds_) ++slicesSpent;
  return used;
}

void TimeSlice::Restart() {
  watch_.Restart();
  looks_ = 0;
}

void TimeSlice::SetCounted(bool on) {
  areCounted = on;
}

uint64_t Routines::SlicesSpent() {
  return slicesSpent;
}

}  // namespace engine
