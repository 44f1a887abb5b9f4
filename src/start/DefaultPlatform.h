#pragma once

#include <string>

namespace brindlow {

// The web platform's address while the user has chosen none: that of the build, or the one given by "--platform". Main
// thread.
const std::string& DefaultPlatform();
void SetDefaultPlatform(std::string address);

}  // namespace brindlow
