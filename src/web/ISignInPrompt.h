#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/core/Ref.h"

namespace brindlow {

class WebClientManager;

// Asks the user to sign in right where they work. Main thread.
class ISignInPrompt {
 public:
  static inline engine::Ref<ISignInPrompt> Instance;
  virtual ~ISignInPrompt() = default;
  // `reason` is for people. `answer` is called at most once, with whether the user is signed in now: not if another
  // platform is chosen first. Whoever asks while the question is open gets the same answer. Without an `answer` nobody
  // waits for it.
  virtual void Ask(std::shared_ptr<WebClientManager> client, const std::string& reason,
                   std::function<void(bool)> answer) = 0;
};

}  // namespace brindlow
