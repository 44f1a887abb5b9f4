#pragma once

#include <string>

namespace brindlow {

// Names this computer to the platform, the same in every run. Any thread.
class MachineID {
 public:
  static const std::string& GetID();
};

}  // namespace brindlow
