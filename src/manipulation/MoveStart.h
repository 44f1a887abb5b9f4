#pragma once

#include "engine/math/Types.h"

namespace brindlow {

// Tells a carry from a click, during which no hand is quite still. What is held stays where it is until the held point
// has been a centimetre away from where it was taken, or a turn begins. From then on it follows exactly.
class MoveStart {
 public:
  static constexpr float kLeastTravel = 0.01f;  // metres in the room, whatever the scale of what is held

  bool HasBegun() const { return hasBegun_; }
  bool HasBegun(engine::Vec3 travel) {
    if (glm::length(travel) >= kLeastTravel) Begin();
    return hasBegun_;
  }
  void Begin() { hasBegun_ = true; }

 private:
  bool hasBegun_ = false;
};

}  // namespace brindlow
