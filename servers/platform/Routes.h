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
  const char* path;  // "{…}" matches one segment, "{…*}" all remaining ones
  Access access;
  Reply (*answer)(Platform& platform, const Request& request);
};

// None when no route matches; wrongMethod is then true if only the method is wrong. Sets the request's values.
const Route* FindRoute(Request& request, bool& wrongMethod);

}  // namespace platform
