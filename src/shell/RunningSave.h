#pragma once

namespace brindlow {

// Held by a routine while it saves something: the program doesn't end before. Main thread.
class RunningSave {
 public:
  RunningSave() { ++count_; }
  ~RunningSave() { --count_; }
  RunningSave(const RunningSave&) = delete;
  RunningSave& operator=(const RunningSave&) = delete;

  static bool IsAny() { return count_ > 0; }

 private:
  static inline int count_ = 0;
};

}  // namespace brindlow
