/*
 * Keeps waiting edits in a map ordered by arrival number, with a second map from key to number
 * that must change along with it. Retry is the routine behind the timed passes; CatchUp makes
 * extra ones when asked. Both go through Try, which removes an edit once it is settled or out of
 * tries.
 */
#include "shell/RemoteEditQueue.h"

#include <utility>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"

namespace brindlow {

RemoteEditQueue::Edit RemoteEditQueue::When(std::function<bool()> isReady, std::function<void()> apply) {
  return [isReady = std::move(isReady), apply = std::move(apply)] {
    if (!isReady()) return false;
    apply();
    return true;
  };
}

void RemoteEditQueue::Add(Edit edit, std::string key) {
  if (!key.empty()) {
    Cancel(key);
    // The number that the next line but one hands out. A replacement therefore goes to the end of
    // the order, not to the old edit's place.
    numberOf_[key] = lastNumber_ + 1;
  }
  waiting_[++lastNumber_] = std::make_shared<Waiting>(Waiting{std::move(edit), std::move(key)});
  if (!retries_.IsRunning()) retries_ = engine::StartRoutine(Retry());
}

void RemoteEditQueue::Receive(Edit edit, std::string key) {
  // Before catching up, or the outdated edit with this key could still be applied.
  if (!key.empty()) Cancel(key);
  CatchUp();
  if (!Apply(edit)) Add(std::move(edit), std::move(key));
}

void RemoteEditQueue::CatchUp() {
  if (isApplying_ || IsEmpty()) return;
  if (std::exchange(catchUpFrame_, engine::Clock::Frame()) != engine::Clock::Frame()) triesInFrame_ = 0;
  if (triesInFrame_ >= kEnoughTriesAFrame) return;
  // Counted ahead and checked only between passes: after 999 tries a pass over 500 more still
  // runs, and the next one doesn't.
  triesInFrame_ += waiting_.size();
  TryAll(CountTries::No);
}

void RemoteEditQueue::RepeatAfterWaiting(Edit ownEdit) {
  if (!isApplying_ && !IsEmpty()) Add(std::move(ownEdit));
}

void RemoteEditQueue::Cancel(const std::string& key) {
  if (const auto found = numberOf_.find(key); found != numberOf_.end()) Remove(found->second);
}

void RemoteEditQueue::Remove(Number number) {
  // The extracted node keeps the key alive for the second erase. An unknown number gives an empty
  // node.
  const auto removed = waiting_.extract(number);
  if (removed && !removed.mapped()->key.empty()) numberOf_.erase(removed.mapped()->key);
}

void RemoteEditQueue::Clear() {
  waiting_.clear();
  numberOf_.clear();
}

bool RemoteEditQueue::Contains(const std::string& key) const {
  return numberOf_.contains(key);
}

// Leaves out edits that are added meanwhile. Each may cancel others.
void RemoteEditQueue::TryAll(CountTries count) {
  const Number last = lastNumber_;
  for (auto next = waiting_.begin(); next != waiting_.end() && next->first <= last;) {
    const Number number = next->first;
    Try(number, count);
    // Searched anew by number, as the edit may have erased any entry: after 4, with 5 cancelled,
    // it goes on at 6.
    next = waiting_.upper_bound(number);
  }
}

// False when it goes on waiting.
bool RemoteEditQueue::Try(Number number, CountTries count) {
  const std::shared_ptr<Waiting> waiting = waiting_.at(number);  // which the edit may cancel
  // With a limit of 3 the third counted failure removes the edit. The count is at least 1 when
  // compared, so kNoLimit, 0, doesn't match it.
  if (Apply(waiting->edit) || (count == CountTries::Yes && ++waiting->failures == maximumTries_)) Remove(number);
  return !waiting_.contains(number);
}

bool RemoteEditQueue::Apply(const Edit& edit) {
  const bool wasApplying = std::exchange(isApplying_, true);
  // Stays true when the edit throws, so that it is dropped and not tried again.
  bool isSettled = true;
  try {
    isSettled = edit();
  } catch (const std::exception& failure) {
    engine::Log::Error("[Network] An edit of another user could not be applied: {}", failure.what());
  }
  // Restores the earlier value rather than false, since an edit may call Receive and so apply
  // another inside itself.
  isApplying_ = wasApplying;
  return isSettled;
}

engine::Routine RemoteEditQueue::Retry() {
  while (!IsEmpty()) {
    while (condition_ && !condition_()) co_await engine::NextFrame();
    if (time_ == Time::Real)
      co_await engine::RealSeconds(kRetrySeconds);
    else
      co_await engine::Seconds(kRetrySeconds);
    // One at a time, the oldest goes first and blocks the rest until it is settled.
    if (pace_ == Pace::AllAtOnce)
      TryAll(CountTries::Yes);
    else
      while (!IsEmpty() && Try(waiting_.begin()->first, CountTries::Yes)) co_await engine::NextFrame();
  }
}

}  // namespace brindlow
