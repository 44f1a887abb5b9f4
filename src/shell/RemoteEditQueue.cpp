#include "shell/RemoteEditQueue.h"

#include "engine/core/Log.h"

namespace brindlow {

void RemoteEditQueue::Add(Edit edit, std::string key) {
  if (!key.empty()) Cancel(key);
  waiting_.push_back(std::make_shared<Waiting>(Waiting{std::move(edit), std::move(key)}));
  if (!retries_.IsRunning()) retries_ = engine::StartRoutine(Retry());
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

void RemoteEditQueue::RetryNow() {
  for (const auto& waiting : std::vector(waiting_))
    if (waiting->isQueued && IsSettled(*waiting)) waiting->isQueued = false;
  std::erase_if(waiting_, [](const auto& waiting) { return !waiting->isQueued; });
}

bool RemoteEditQueue::IsSettled(Waiting& waiting) const {
  try {
    return waiting.edit() || ++waiting.failures == maximumTries_;
  } catch (const std::exception& failure) {
    engine::Log::Error("[Network] An edit of another user could not be applied: {}", failure.what());
    return true;
  }
}

engine::Routine RemoteEditQueue::Retry() {
  while (!IsEmpty()) {
    while (condition_ && !condition_()) co_await engine::NextFrame();
    if (time_ == Time::Real)
      co_await engine::RealSeconds(kRetrySeconds);
    else
      co_await engine::Seconds(kRetrySeconds);
    RetryNow();
  }
}

}  // namespace brindlow
