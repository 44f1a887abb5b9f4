#pragma once

#include <atomic>

namespace brindlow {

// Held by a routine while it saves something: the program doesn't end before. Main thread.
class RunningSave {
 public:
  RunningSave() { ++count_; }
  ~RunningSave() { --count_; }
  RunningSave(const RunningSave&) = delete;
  RunningSave& operator=(const RunningSave&) = delete;

  static bool IsAny() { return count_ > 0; }

  // Once the program only waits for its saves, one that needs an answer of the user's fails instead: nobody may be
  // there to give it. On any thread.
  static void SetMayAsk(bool may) { mayAsk_ = may; }
  static bool MayAsk() { return mayAsk_; }

 private:
  static inline std::atomic<bool> mayAsk_ = true;
  static inline int count_ = 0;
};

}  // namespace brindlow
