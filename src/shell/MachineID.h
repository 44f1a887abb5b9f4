#pragma once

#include <string>

namespace brindlow {

// The id by which the platform knows this computer, the same in every run. Any thread.
class MachineID {
 public:
  static const std::string& GetID();
};

}  // namespace brindlow
