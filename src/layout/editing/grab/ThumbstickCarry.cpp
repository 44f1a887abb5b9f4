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
  const float amount = StickLean(stick.y, stick.x) * (hand.IsTouchpadHeld() ? kClickedPushFactor : 1);
  return std::max(amount * speed * engine::Clock::Step(), std::min(kNearestPull - distance, 0.0f));
}

float ThumbstickCarry::QuarterTurn(const GestureHandler& hand) {
  const engine::Vec2 stick = hand.TouchPadValue();
  const float sideways = StickLean(stick.x, stick.y);
  return sideways == 0 ? 0 : std::copysign(90.0f, -sideways);
}

}  // namespace brindlow
