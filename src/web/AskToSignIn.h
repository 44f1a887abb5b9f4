// Has the user sign in again right where they work, when the platform has ended the sign-in for good and something that
// they are saving needs one. These calls wait for the answer: for workers.
#pragma once

#include <string>

namespace brindlow {

class WebClientManager;

// False also when nobody can ask, the program ends, or another platform was chosen.
bool AskToSignIn(const WebClientManager& client, const std::string& reason);
// The same, unless the user is still signed in, or never was.
bool AskToSignInAgain();

// What a save must know from the platform before anything is sent. `request` gives a reply or none, and is repeated
// after a new sign-in.
template <class Request>
auto RequestForSave(const Request& request) {
  auto reply = request();
  while (!reply && AskToSignInAgain()) reply = request();
  return reply;
}

}  // namespace brindlow
