#pragma once

#include <stop_token>
#include <string>
#include <vector>

namespace engine {

// Another program, run to its end. Arguments reach it as they are: no shell sees them.
struct ChildProcess {
  // Gives what it wrote to its standard output. Blocks. Throws DataError when it is not installed, fails or passes a
  // limit, and Cancelled; it has then been killed.
  std::string Run(std::stop_token cancel = {}) const;

  std::vector<std::string> command;  // the program, looked for in PATH, and its arguments
  double timeoutSeconds = 30;
  size_t mostOutputBytes = 64 << 20;
  size_t mostMemoryBytes = size_t{2} << 30;
};

}  // namespace engine
