#pragma once

#include <string>

#include "engine/data/Record.h"

namespace brindlow {

// A web platform address offered by the client configuration file.
struct ConfigurationFileURL {
  RECORD(ConfigurationFileURL);
  std::string Name;  // the address
  std::string Description;
};

}  // namespace brindlow
