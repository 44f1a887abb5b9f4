/*
 * Flies the wrench to the activator's pose, swings it about a point set in the scene and fades it
 * out; Tool then brings it back to the hand.
 */
#include "guides/hands/tools/AdjustableWrench.h"

#include "engine/core/Clock.h"
#include "engine/data/Fields.h"

using namespace engine;

namespace brindlow {

COMPONENT(AdjustableWrench, BASE(Tool), FIELD(rotateAroundPoint_).Required())

Tool::Handling AdjustableWrench::GetHandling() const {
  return {.castRadius = 0.02f,
          .steamVR = {{0.005f, 0.009f, -0.079f}, {-4.377f, 92.267f, 75.52f}},
          .others = {{0.012f, 0.001f, -0.01f}, {-2.86f, 102.5f, 30.547f}}};
}

Routine AdjustableWrench::ManageAnimation(ActivatorType, Pose place) {
  constexpr float kSeconds = 1.5f, kDegreesASecond = 25;
  co_await FlyTo(place, {MOVE_SPEED, ROTATE_SPEED});
  for (float elapsed = 0; elapsed < kSeconds; elapsed += Clock::Step()) {
    // Scaled by the frame's time, so the swing comes to about 25 * 1.5 = 37.5 degrees at any
    // steady frame rate.
    ToolObj()->RotateAround(rotateAroundPoint_->Position(), ToolObj()->Forward(), Clock::Step() * kDegreesASecond);
    co_await NextFrame();
  }
  co_await FadeToolOut();
}

}  // namespace brindlow
