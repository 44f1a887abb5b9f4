#pragma once

#include <string>
#include <vector>

#include "../support/ViewerButtons.h"
#include "engine/driver/LogWatch.h"
#include "RandomWalker.h"

// One program's part in a random walk: the way in, the steps, and the checks at the end. Its operations throw
// engine::DriverFailure.
class Walk {
 public:
  enum class Role { Alone, Presenter, Guest };
  struct Plan {
    Role role = Role::Alone;
    std::string beginning;
    unsigned seed = 0;
  };
  static std::vector<std::string> Beginnings(Role role);

  Walk(WholeProgram& program, Plan plan);  // signed in, on the start screen
  void Begin();
  void Step();
  void ComeToRest() { walker_.ComeToRest(); }
  // Goes home, and opens a model that must have its buttons. Fails also when errors were logged on the way.
  void End();

 private:
  struct Place;
  static std::vector<Place> PlacesFor(Role role);
  void Enter(const Place& place);
  void OpenPanel(const char* panel);
  void GoElsewhere(Dice& dice);
  void EnterSession(bool isExpected);
  void NoteErrors();

  WholeProgram& program_;
  engine::Driver& driver_;
  const Plan plan_;
  const std::string name_;
  engine::LogWatch log_;  // beside the driver's, which would end the walk at the first error
  std::vector<std::string> errors_;
  unsigned returns_ = 0;  // from the start screen, where its own presses had led
  Wayfinder wayfinder_{driver_};
  ViewerButtons buttons_{program_};
  RandomWalker walker_;
};
