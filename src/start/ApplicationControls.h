#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

// What buttons of any scene can do with the application.
class ApplicationControls : public engine::Component {
  RECORD(ApplicationControls);

 public:
  void Home();  // fades out, and goes back to the start screen
  void Exit();

 private:
  engine::Routine GoHome();
  engine::RoutineHandle leaving_;
};

}  // namespace brindlow
