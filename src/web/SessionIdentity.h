#pragma once

#include <string>

namespace brindlow {

// Who the user is in the running collaborative session. Set by the session on the main thread when it
// changes; uploads take a copy on any thread.
struct SessionIdentity {
  std::string UserName;  // as the others see it; empty while no session runs
  std::string SessionName;

  static void Set(SessionIdentity identity);
  static SessionIdentity Get();
};

}  // namespace brindlow
