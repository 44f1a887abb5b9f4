#pragma once

#include <string>

namespace brindlow {

// The web platform's address for those who chose none: that of the build, unless the command line names
// another with "--platform". Main thread.
const std::string& DefaultPlatform();
void SetDefaultPlatform(std::string address);

}  // namespace brindlow
