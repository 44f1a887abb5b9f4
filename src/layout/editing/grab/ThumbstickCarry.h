#pragma once

#include "input/gestures/GestureHandler.h"

// What the thumbstick does to a component that is carried at the end of the ray.
namespace brindlow::ThumbstickCarry {

// Metres along the ray in this frame, for what is held at `distance`; it is never pulled into the hand. `speed` is in
// metres a second, and four times as much while the stick is clicked.
float Push(const GestureHandler& hand, float speed, float distance);
float QuarterTurn(const GestureHandler& hand);  // degrees for a click: -90 to the right, 90 to the left, else 0

}  // namespace brindlow::ThumbstickCarry
