#pragma once

#include <string>

#include "engine/math/Types.h"

namespace engine {

// What happens to the window and in it.
struct WindowEvent {
  enum class Kind { MouseMoved, MouseDown, MouseUp, Wheel, KeyDown, KeyUp, Text, FocusGained, FocusLost, CloseAsked };
  enum Button { kLeft = 1, kMiddle = 2, kRight = 3 };

  Kind kind;
  Vec2 point{0};     // of the mouse: 0..1 from the window's lower left corner
  Vec2 movement{0};  // of the mouse in pixels, y up; of the wheel in lines
  int button = 0;
  std::string text;  // what was typed (UTF-8), or the key's name: "W", "Left Ctrl", "F1", by its place on a US keyboard
  bool shift = false, control = false;
};

}  // namespace engine
