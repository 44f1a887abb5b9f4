#include "shell/RemoteEditQueue.h"

#include <utility>
#include <vector>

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
  if (!key.empty()) Cancel(key);
  waiting_.push_back(std::make_shared<Waiting>(Waiting{std::move(edit), std::move(key)}));
  if (!retries_.IsRunning()) retries_ = engine::StartRoutine(Retry());
}

void RemoteEditQueue::Receive(Edit edit, std::string key) {
  if (!key.empty()) Cancel(key);
  CatchUp();
  if (!Apply(edit)) Add(std::move(edit), std::move(key));
}

void RemoteEditQueue::CatchUp() {
  if (!isApplying_ && !IsEmpty()) TryAll(CountTries::No);
}

void RemoteEditQueue::RepeatAfterWaiting(Edit ownEdit) {
  if (!isApplying_ && !IsEmpty()) Add(std::move(ownEdit));
}

void RemoteEditQueue::Cancel(const std::string& key) {
  std::erase_if(waiting_, [&](const auto& waiting) {
    if (waiting->key == key) waiting->isQueued = false;
    return !waiting->isQueued;
  });
}

void RemoteEditQueue::Clear() {
  for (const auto& waiting : waiting_) waiting->isQueued = false;
  waiting_.clear();
}

bool RemoteEditQueue::Contains(const std::string& key) const {
  return std::any_of(waiting_.begin(), waiting_.end(),
                     [&](const auto& waiting) { return waiting->isQueued && waiting->key == key; });
}

void RemoteEditQueue::TryAll(CountTries count) {
  for (const auto& waiting : std::vector(waiting_.begin(), waiting_.end()))
    if (waiting->isQueued) Try(*waiting, count);
  DropSettled();
}

// False when it goes on waiting.
bool RemoteEditQueue::TryFirst() {
  const std::shared_ptr<Waiting> first = waiting_.front();
  Try(*first, CountTries::Yes);
  DropSettled();
  return !first->isQueued;
}

void RemoteEditQueue::Try(Waiting& waiting, CountTries count) {
  if (Apply(waiting.edit) || (count == CountTries::Yes && ++waiting.failures == maximumTries_))
    waiting.isQueued = false;
}

bool RemoteEditQueue::Apply(const Edit& edit) {
  const bool wasApplying = std::exchange(isApplying_, true);
  bool isSettled = true;
  try {
    isSettled = edit();
  } catch (const std::exception& failure) {
    engine::Log::Error("[Network] An edit of another user could not be applied: {}", failure.what());
  }
  isApplying_ = wasApplying;
  return isSettled;
}

void RemoteEditQueue::DropSettled() {
  std::erase_if(waiting_, [](const auto& waiting) { return !waiting->isQueued; });
}

engine::Routine RemoteEditQueue::Retry() {
  while (!IsEmpty()) {
    while (condition_ && !condition_()) co_await engine::NextFrame();
    if (time_ == Time::Real)
      co_await engine::RealSeconds(kRetrySeconds);
    else
      co_await engine::Seconds(kRetrySeconds);
    if (pace_ == Pace::AllAtOnce)
      TryAll(CountTries::Yes);
    else
      while (!IsEmpty() && TryFirst()) co_await engine::NextFrame();
  }
}

}  // namespace brindlow
