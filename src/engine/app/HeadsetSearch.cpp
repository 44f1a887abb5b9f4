/*
 * Looks for a headset in background jobs, at growing intervals, while the program goes on. Begin
 * starts the search, Update drives it from frame to frame, and once that returns true, Open can
 * try to get the device. The same jobs let go of a run-time that wants to close, even while the
 * search rests.
 */
#include "engine/app/HeadsetSearch.h"

#include "engine/core/Log.h"
#include "engine/devices/XrDevice.h"

namespace engine {
namespace {

// Seconds.
constexpr double kFirstWait = 2, kLongestWait = 600;
constexpr double kWaitAfterClosing = 60;  // of a run-time that had no headset to offer
constexpr double kBetweenVisits = 2;      // to a run-time that is connected: it may want to close
constexpr int kMostClosings = 2;

}  // namespace

std::unique_ptr<XrDevice> HeadsetSearch::Open(std::string& reason) {
  std::unique_ptr<XrDevice> headset = connection_.Open(reason);
  if (!headset) return nullptr;
  whyNone_.clear();
  state_ = State::Found;
  return headset;
}

void HeadsetSearch::Begin(std::string whyNone, bool wasLost) {
  whyNone_ = std::move(whyNone);
  state_ = State::Looking;
  isHurried_ = false;
  // Only the first loss brings the wait back to 2 seconds; after later ones it stays as long as it
  // has grown.
  const bool mayReturn = wasLost && !std::exchange(wasLost_, true);
  if (wait_ == 0 || mayReturn) wait_ = kFirstWait;
  sinceLook_.Restart();
}

void HeadsetSearch::Rest(std::string whyNone) {
  whyNone_ = std::move(whyNone);
  state_ = State::Resting;
}

bool HeadsetSearch::Update() {
  if (state_ == State::Found) return false;
  if (!look_) {
    Look();
    return false;
  }
  if (!look_->IsComplete()) return false;
  const std::optional<std::string> answer = look_->Result();
  look_.reset();
  sinceVisit_.Restart();
  const bool isLooking = state_ == State::Looking;
  // A visit that only checked for closing has no answer and leaves the wait alone. After a look it
  // doubles: 2, 4, 8 and so on to 512, then 600. An answer that comes after the search was put to
  // rest is dropped.
  if (answer && isLooking) {
    whyNone_ = *answer;
    wait_ = std::min(wait_ * 2, kLongestWait);
    sinceLook_.Restart();
  }
  NoticeClosing();
  return isLooking && answer && answer->empty();
}

void HeadsetSearch::Look() {
  const bool isDue = state_ == State::Looking && (isHurried_ || sinceLook_.Seconds() > wait_);
  // Even when no look is due, a connected run-time is visited about every 2 seconds, as it may
  // want to close.
  if (!isDue && (!connection_.IsConnected() || sinceVisit_.Seconds() < kBetweenVisits)) return;
  isHurried_ = false;
  look_ = StartJob([this, isDue]() -> std::optional<std::string> {
    if (isDue) return connection_.Look();
    connection_.LetGoIfClosing();
    return {};
  });
}

void HeadsetSearch::NoticeClosing() {
  // Has to be worked out before the exchange below overwrites the old count.
  const bool isLostHeadset = timesClosed_ == 0 && wasLost_;  // it comes back once
  // Goes on only if the count has changed since the last visit. The first closing raises a shorter
  // wait to 60 seconds, unless a headset was lost before; the second ends the search.
  if (std::exchange(timesClosed_, connection_.TimesClosed()) == connection_.TimesClosed()) return;
  if (timesClosed_ >= kMostClosings)
    Rest("the headset's run-time was closed. Start the program again to use it");
  else if (!isLostHeadset)
    wait_ = std::max(wait_, kWaitAfterClosing);
}

std::string HeadsetSearch::Describe() const {
  if (whyNone_.empty()) return "";
  return fmt::format("No headset: {}.{}", whyNone_,
                     state_ == State::Looking ? " It is used as soon as it is there." : "");
}

}  // namespace engine
