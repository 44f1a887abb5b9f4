/*
 * Raises a capture's shared progress once per frame until it is complete or the recorder has
 * stopped.
 */
#include "media/capture/ContinuousMediaCaptureManagerBase.h"

using namespace engine;

namespace brindlow {

Task<> ContinuousMediaCaptureManagerBase::TrackProgress(double maximumTime, std::function<bool()> isRecording) {
  const double start = Clock::Now();
  while (state_->progress < 1) {
    co_await NextFrame();
    if (!isRecording()) break;
    // 5 of 20 seconds give 0.25. A maximum of zero or less completes after one frame instead of
    // dividing by it.
    state_->progress = maximumTime > 0 ? std::min((Clock::Now() - start) / maximumTime, 1.0) : 1;
  }
}

}  // namespace brindlow
