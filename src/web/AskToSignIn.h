// Has the user sign in right where they work, when something that they are saving needs it. These calls wait for the
// answer: for workers.
#pragma once

#include <cstdint>
#include <string>

namespace brindlow {

class WebClientManager;

enum class SignInAnswer {
  SignedIn,
  NotNow,
  None,  // nobody can ask, the program ends, or another platform was chosen
};
SignInAnswer AskToSignIn(WebClientManager& client, const std::string& reason);

// Tells whether something failed for want of a sign-in, which may have ended since the save began.
class SignInWatch {
 public:
  SignInWatch();
  // After a failure: true when it was due to the sign-in, and the user has signed in again.
  bool AskAgain();

 private:
  uint64_t refusals_ = 0;
};

// What a save must know from the platform before anything is sent. `request` gives a reply or none, and is repeated
// after a new sign-in.
template <class Request>
auto RequestForSave(const Request& request) {
  SignInWatch watch;
  auto reply = request();
  while (!reply && watch.AskAgain()) reply = request();
  return reply;
}

}  // namespace brindlow
