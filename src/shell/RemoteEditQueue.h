#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Routine.h"

namespace brindlow {

// Edits of other users that name something which has not been loaded yet. They are tried every half second, in the
// order in which they came, until they can be applied or have failed too often. Main thread.
class RemoteEditQueue {
 public:
  static constexpr double kRetrySeconds = 0.5;
  static constexpr int kNoLimit = 0;
  enum class Time { Real, Game };
  using Edit = std::function<bool()>;  // applies it and gives true, or false when it must wait

  explicit RemoteEditQueue(int maximumTries, Time time = Time::Real) : maximumTries_(maximumTries), time_(time) {}
  RemoteEditQueue(const RemoteEditQueue&) = delete;
  ~RemoteEditQueue() { retries_.Stop(); }

  // For the next pass. An edit with a key takes the place of a waiting one with that key. One that throws is logged
  // and dropped. Edits may add and cancel others.
  void Add(Edit edit, std::string key = {});
  // While it gives false, the half-second passes pause and no tries are counted.
  void SetCondition(std::function<bool()> condition) { condition_ = std::move(condition); }
  void Cancel(const std::string& key);
  void Clear();
  bool Contains(const std::string& key) const;
  bool IsEmpty() const { return waiting_.empty(); }
  void RetryNow();  // a pass of its own, when what was waited for has come

 private:
  struct Waiting {
    Edit edit;
    std::string key;
    int failures = 0;
    bool isQueued = true;
  };
  engine::Routine Retry();
  bool IsSettled(Waiting& waiting) const;

  int maximumTries_;
  Time time_;
  std::function<bool()> condition_;
  std::vector<std::shared_ptr<Waiting>> waiting_;
  engine::RoutineHandle retries_;
};

}  // namespace brindlow
