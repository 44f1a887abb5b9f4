#pragma once

#include <atomic>
#include <string>
#include <vector>

namespace brindlow {

// Held by a routine while it saves something: nobody leaves and the program doesn't end before. Main thread.
class RunningSave {
 public:
  explicit RunningSave(std::string name = "your work") : name_(std::move(name)) { all_.push_back(this); }
  ~RunningSave() { std::erase(all_, this); }
  RunningSave(const RunningSave&) = delete;
  RunningSave& operator=(const RunningSave&) = delete;

  static bool IsAny() { return !all_.empty(); }
  // What is being saved, as in "Saving the layout"; of several the one that began first.
  static std::string Name() { return all_.empty() ? "" : all_.front()->name_; }

  // Held while a save waits for an answer of the user's. On any thread.
  class Question {
   public:
    Question() { ++questions_; }
    ~Question() { --questions_; }
    Question(const Question&) = delete;
    Question& operator=(const Question&) = delete;
  };
  static bool IsAsking() { return questions_ > 0; }

  // Held while the user waits for all saves to end, in order to leave. `failure` becomes the latest.
  class Wait {
   public:
    explicit Wait(std::string& failure) { failure_ = &failure; }
    ~Wait() { failure_ = nullptr; }
    Wait(const Wait&) = delete;
    Wait& operator=(const Wait&) = delete;
  };
  // True if the user is waiting to leave: then the question at the door tells them why the save has failed. Else the
  // caller does.
  static bool TakeFailure(const std::string& reason) {
    if (failure_) *failure_ = reason;
    return failure_ != nullptr;
  }

  // Once the program only waits for its saves, one that needs an answer of the user's fails instead: nobody may be
  // there to give it. On any thread.
  static void SetMayAsk(bool may) { mayAsk_ = may; }
  static bool MayAsk() { return mayAsk_; }

 private:
  const std::string name_;

  static inline std::atomic<bool> mayAsk_ = true;
  static inline std::atomic<int> questions_ = 0;
  static inline std::vector<const RunningSave*> all_;
  static inline std::string* failure_ = nullptr;
};

}  // namespace brindlow
