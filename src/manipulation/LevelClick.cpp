/*
 * Sorts clicks by time: a stick's click is answered at once by Press, while a trackpad's push is
 * kept there and answered by Update when the touch value is back at zero.
 */
#include "manipulation/LevelClick.h"

#include "engine/core/Clock.h"
#include "input/gestures/GestureManager.h"
#include "input/locomotion/NavigationBehaviour.h"

namespace brindlow {

using engine::Clock;

namespace {

constexpr double kLongestClick = 0.3;  // seconds

}  // namespace

bool LevelClick::CanChoose(bool isChoosing) {
  return isChoosing || !NavigationBehaviour::IsTeleportModeOn();
}

std::optional<float> LevelClick::Press(const GestureHandler& hand, bool isChoosing) {
  const float upwards = hand.TouchPadValue().y;
  if (isChoosing) return upwards;
  if (HasWalkedOn() || !CanChoose(false)) return {};
  if (!hand.HasTrackpad()) return upwards;
  push_ = Push{upwards, Clock::Now()};
  return {};
}

std::optional<float> LevelClick::Update(const GestureHandler& hand) {
  // Stands still while the user navigates, so HasWalkedOn turns true after 0.3 s of it.
  if (!GestureManager::Instance->IsNavigating()) lastStanding_ = Clock::Now();
  if (!push_ || hand.TouchPadValue() != engine::Vec2(0)) return {};
  // Cleared whatever its length, so a push is answered once: 0.2 s gives its height, 0.5 s none.
  const Push ended = *std::exchange(push_, std::nullopt);
  return Clock::Now() - ended.start <= kLongestClick ? std::optional(ended.upwards) : std::nullopt;
}

bool LevelClick::HasWalkedOn() const {
  return Clock::Now() - lastStanding_ > kLongestClick;
}

}  // namespace brindlow
