#pragma once

#include <string>
#include <system_error>

namespace brindlow {

// How a download has ended.
struct Arrival {
  bool HasArrived = false;
  std::string Failure = {};       // for people; empty when nothing is known
  bool IsOfThisComputer = false;  // it could not store the file

  operator bool() const { return HasArrived; }
  std::string Advice() const;  // what went wrong, or to try again later

  static Arrival NotStored(std::error_code error);
};

}  // namespace brindlow
