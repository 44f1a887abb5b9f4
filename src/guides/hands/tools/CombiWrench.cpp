/*
 * Flies the wrench to the nut, turns it, and repeats the turn from the same starting pose, with a
 * fade between the two.
 */
#include "guides/hands/tools/CombiWrench.h"

#include "engine/core/Clock.h"
#include "engine/data/Fields.h"

using namespace engine;

namespace brindlow {

COMPONENT(CombiWrench, BASE(Tool))

Tool::Handling CombiWrench::GetHandling() const {
  return {.castRadius = 0.1f,
          .steamVR = {{0.009f, -0.007f, -0.113f}, {-1.205f, 104.74f, 59.241f}},
          .others = {{0.0203f, -0.0215f, -0.0272f}, {18.655f, 82.01701f, 38.446f}}};
}

Routine CombiWrench::ManageAnimation(ActivatorType, Pose place) {
  co_await FlyTo(place, {MOVE_SPEED, ROTATE_SPEED});
  co_await Turn();
  co_await FadeToolOut();
  // Put back while invisible, so the jump to the starting pose is not seen.
  ToolObj()->SetPose(place.position, place.rotation);
  co_await FadeToolIn();
  co_await Turn();
  co_await Seconds(0.2);
  co_await FadeToolOut();
}

Routine CombiWrench::Turn() {
  for (float elapsed = 0; elapsed < ROTATE_TIME; elapsed += Clock::Step()) {
    // A fixed angle each frame: at 60 frames a second, half a second gives about 30 frames and 60
    // degrees.
    ToolObj()->RotateAround(RayOrigin()->Position(), ToolObj()->Forward(), ROTATE_SPEED);
    co_await NextFrame();
  }
}

}  // namespace brindlow
