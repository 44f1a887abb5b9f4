#pragma once

#include <optional>

#include "input/gestures/GestureHandler.h"

namespace brindlow {

// Tells a click of the thumbstick that chooses a part's assembly level from one that belongs to walking. There a click
// makes the user faster, on a trackpad each push is one, and whoever clicks a stick upwards leans it first.
class LevelClick {
 public:
  // While teleporting, a click is the jump. With `isChoosing` a level was chosen before, so that the stick chooses on.
  static bool CanChoose(bool isChoosing);
  // To be called for each click. None if it doesn't choose, else how far up it was pushed.
  std::optional<float> Press(const GestureHandler& hand, bool isChoosing);
  // To be called in each frame. The same for a trackpad, once it is clear that the push was short.
  std::optional<float> Update(const GestureHandler& hand);
  bool HasWalkedOn() const;  // for longer than a click takes

 private:
  struct Push {
    float upwards;
    double start;
  };
  std::optional<Push> push_;  // on a trackpad
  double lastStanding_ = 0;
};

}  // namespace brindlow
