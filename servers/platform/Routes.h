#pragma once

#include "Platform.h"

namespace platform {

enum class Access {
  kPublic,  // anybody, also with an expired sign-in
  kCommon,  // without a sign-in the endpoint shows only what is common
  kSignedIn,
};

struct Route {
  const char* method;
  const char* path;  // "{…}" stands for one piece of the address, "{…*}" for all the rest of it
  Access access;
  Reply (*answer)(Platform& platform, const Request& request);
};

// None when no route has the address; then wrongMethod tells whether another method would do. Fills in the values.
const Route* FindRoute(Request& request, bool& wrongMethod);

}  // namespace platform
