#pragma once

#include <stdexcept>
#include <string>

namespace engine {

// Data from outside that can't be used. The message names the file, the line and the element.
class DataError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

}  // namespace engine
