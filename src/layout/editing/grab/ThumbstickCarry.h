#pragma once

#include "input/gestures/GestureHandler.h"
#include "input/pointer/GazeRayHandler.h"

// How the thumbstick moves and turns a component that is held at the end of the ray.
namespace brindlow::ThumbstickCarry {

// How far a point at `distance` is to move along the ray in this frame, but not into the hand. `speed` is in metres a
// second; it is four times as high while the stick is clicked.
float Push(const GestureHandler& hand, float speed, float distance);

// Moves the held point by that, and ends the ray at the point.
void PushOrPull(const GestureHandler& hand, GazeRayHandler& ray, engine::SceneObject& heldPoint, float speed);
float QuarterTurn(const GestureHandler& hand);  // degrees for a click: -90 to the right, 90 to the left, else 0

}  // namespace brindlow::ThumbstickCarry
