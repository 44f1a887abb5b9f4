/*
 * Turns the thumbstick's lean into a step along the ray, scaled by the frame's duration, or into a
 * quarter turn, and keeps no state between calls.
 */
#include "layout/editing/grab/ThumbstickCarry.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Clock.h"
#include "input/gestures/StickLean.h"

namespace brindlow {

namespace {

constexpr float kClickedPushFactor = 4;
constexpr float kNearestPull = 0.1f;  // metres from the hand

}  // namespace

float ThumbstickCarry::Push(const GestureHandler& hand, float speed, float distance) {
  const engine::Vec2 stick = hand.TouchPadValue();
  const float amount = StickLean(stick.y, stick.x) * (hand.IsPushedFast() ? kClickedPushFactor : 1);
  // A pull stops 0.1 from the hand: at distance 0.3 a step of -0.5 becomes -0.2. Closer than 0.1
  // the limit is 0, so it never pushes the point away.
  return std::max(amount * speed * engine::Clock::Step(), std::min(kNearestPull - distance, 0.0f));
}

void ThumbstickCarry::PushOrPull(const GestureHandler& hand, GazeRayHandler& ray, engine::SceneObject& heldPoint,
                                 float speed) {
  const float distance = glm::distance(heldPoint.Position(), ray.RayOriginPosition());
  const float push = Push(hand, speed, distance);
  if (push != 0) heldPoint.SetPosition(heldPoint.Position() + ray.RayOriginForward() * push);
  ray.SetPointerLength(distance + push);
}

float ThumbstickCarry::QuarterTurn(const GestureHandler& hand) {
  const engine::Vec2 stick = hand.TouchPadValue();
  const float sideways = StickLean(stick.x, stick.y);
  // A positive lean gives -90, a negative one 90.
  return sideways == 0 ? 0 : std::copysign(90.0f, -sideways);
}

}  // namespace brindlow
