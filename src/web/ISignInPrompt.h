#pragma once

#include <functional>
#include <string>

#include "engine/core/Ref.h"

namespace brindlow {

// Asks the user to sign in right where they work. Main thread.
class ISignInPrompt {
 public:
  static inline engine::Ref<ISignInPrompt> Instance;
  virtual ~ISignInPrompt() = default;
  // `reason` is the platform's. `answer` is called once, with whether the user is signed in now. Whoever asks while the
  // question is open gets the same answer.
  virtual void Ask(const std::string& reason, std::function<void(bool)> answer) = 0;
};

}  // namespace brindlow
