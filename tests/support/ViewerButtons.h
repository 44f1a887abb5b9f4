#pragma once

#include <map>
#include <string>

#include "WholeProgram.h"

// Tells whether the viewer has its buttons back after other features have had them. It notes who listens to them in
// a fresh viewer, and compares a later one with that.
class ViewerButtons {
 public:
  // From the start screen of a program that has done nothing yet. Leaves the gear drive open.
  explicit ViewerButtons(WholeProgram& program) : program_(program), driver_(program.Driver()) {
    OpenGearDrive();
    fresh_ = Describe();
  }

  // Opens the gear drive again. Throws engine::DriverFailure.
  void ExpectBack();

 private:
  using State = std::map<std::string, int>;

  void OpenGearDrive();

  void TryThem();

  static State Describe();

  WholeProgram& program_;
  engine::Driver& driver_;
  State fresh_;
};
