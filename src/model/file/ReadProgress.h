#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <mutex>

namespace brindlow {

// Adds up the work of several threads, and reports each new percentage once, in rising order, on any of them.
class ReadProgress {
 public:
  ReadProgress(uint64_t total, std::function<void(int percent)> handler)
      : total_(total), handler_(std::move(handler)) {}

  void Add(uint64_t done) {
    int percent = static_cast<int>(std::min<uint64_t>((done_ += done) * 100 / total_, 100));
    if (!handler_ || percent <= told_) return;
    std::lock_guard lock(mutex_);
    if (percent <= told_) return;
    told_ = percent;
    handler_(percent);
  }

 private:
  const uint64_t total_;
  const std::function<void(int)> handler_;
  std::atomic<uint64_t> done_ = 0;
  std::atomic<int> told_ = 0;
  std::mutex mutex_;
};

}  // namespace brindlow
