#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <unordered_map>

#include "engine/core/Routine.h"

namespace brindlow {

// Edits of other users whose target has not been loaded yet. They are tried every half second, in the order in which
// they came, until they can be applied or have failed too often. Main thread.
//
// A waiting edit must never undo a newer one, be it another user's or that of this user as the new presenter. Where
// each edit waits for its own target, Receive and CatchUp put the older ones first. Where all wait for the same thing,
// newer ones are queued behind them, with Add or RepeatAfterWaiting.
class RemoteEditQueue {
 public:
  static constexpr double kRetrySeconds = 0.5;
  static constexpr int kNoLimit = 0;
  enum class Time { Real, Game };
  enum class Pace { AllAtOnce, OneAFrame };  // OneAFrame: a pass also ends at the first edit that must wait
  using Edit = std::function<bool()>;        // applies it and gives true, or false when it must wait

  static Edit When(std::function<bool()> isReady, std::function<void()> apply);

  explicit RemoteEditQueue(int maximumTries, Time time = Time::Real, Pace pace = Pace::AllAtOnce)
      : maximumTries_(maximumTries), time_(time), pace_(pace) {}
  RemoteEditQueue(const RemoteEditQueue&) = delete;
  ~RemoteEditQueue() { retries_.Stop(); }

  // For the next pass. An edit with a key takes the place of a waiting one with that key. One that throws is logged
  // and dropped. Edits may add and cancel others.
  void Add(Edit edit, std::string key = {});
  // Like Add, but catches up and then tries the edit at once.
  void Receive(Edit edit, std::string key = {});
  // Applies the waiting edits whose target has loaded; the others keep their number of tries. Does nothing within an
  // edit, nor once a thousand edits have been tried in this frame: thousands may come in a frame while thousands wait.
  void CatchUp();
  // For an edit of this user's own, applied already: if older ones still wait, it is applied again after them.
  void RepeatAfterWaiting(Edit ownEdit);

  // While it gives false, the half-second passes pause and no tries are counted.
  void SetCondition(std::function<bool()> condition) { condition_ = std::move(condition); }
  void Cancel(const std::string& key);
  void Clear();
  bool Contains(const std::string& key) const;
  bool IsEmpty() const { return waiting_.empty(); }
  bool IsApplying() const { return isApplying_; }  // called from within one of its edits

 private:
  struct Waiting {
    Edit edit;
    std::string key;
    int failures = 0;
  };
  using Number = uint64_t;  // in the order of arrival
  static constexpr size_t kEnoughTriesAFrame = 1000;
  enum class CountTries { No, Yes };

  engine::Routine Retry();
  void TryAll(CountTries count);
  bool Try(Number number, CountTries count);
  bool Apply(const Edit& edit);
  void Remove(Number number);

  int maximumTries_;
  Time time_;
  Pace pace_;
  std::function<bool()> condition_;
  std::map<Number, std::shared_ptr<Waiting>> waiting_;
  std::unordered_map<std::string, Number> numberOf_;  // by key
  Number lastNumber_ = 0;
  uint64_t catchUpFrame_ = 0;
  size_t triesInFrame_ = 0;  // of that frame
  bool isApplying_ = false;
  engine::RoutineHandle retries_;
};

}  // namespace brindlow
