#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

// What buttons of any scene can do with the application.
class ApplicationControls : public engine::Component {
  RECORD(ApplicationControls);

 public:
  void Home();  // back to the start screen
  void Exit();
};

}  // namespace brindlow
