#pragma once

#include <string>

namespace brindlow {

// A web platform address offered by the client configuration file.
struct ConfigurationFileURL {
  std::string Name;  // the address
  std::string Description;
};

}  // namespace brindlow
