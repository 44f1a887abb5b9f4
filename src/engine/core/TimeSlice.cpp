/*
 * Tells when a slice of milliseconds is used up, by the stopwatch or, when counted, at 0.01 for
 * each look, so that a slice of 1 ends at the 100th look.
 */
#include "engine/core/Routine.h"

namespace engine {
namespace {

constexpr double kMillisecondsOfALook = 0.01;
bool areCounted = false;
uint64_t spentCount = 0;

}  // namespace

bool TimeSlice::IsSpent() const {
  const double used = areCounted ? ++looks_ * kMillisecondsOfALook : watch_.Milliseconds();
  const bool isSpent = used >= milliseconds_;
  if (isSpent) ++spentCount;
  return isSpent;
}

void TimeSlice::Restart() {
  watch_.Restart();
  looks_ = 0;
}

void TimeSlice::SetCounted(bool on) {
  areCounted = on;
}

uint64_t TimeSlice::SpentCount() {
  return spentCount;
}

}  // namespace engine
