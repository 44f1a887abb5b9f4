/*
 * Flies the cloth to the activator's pose and wipes it along a diagonal there, with a short rest
 * before and after.
 */
#include "guides/hands/tools/Cloth.h"

#include "engine/core/Clock.h"
#include "engine/data/Fields.h"

using namespace engine;

namespace brindlow {

COMPONENT(Cloth, BASE(Tool))

Tool::Handling Cloth::GetHandling() const {
  const Offset offset{{-0.021f, -0.038f, -0.103f}, {0, 90, 0}};
  return {.castRadius = 0.1f, .steamVR = offset, .others = offset};
}

Routine Cloth::ManageAnimation(ActivatorType, Pose place) {
  constexpr float kRadiansASecond = 5;
  co_await FlyTo(place, {MOVE_SPEED, ROTATE_SPEED, 0.005f});
  co_await Seconds(0.1);
  // Right and up are added, so the cloth swings 0.02 * 1.41, about 0.028 metres, to either side.
  // At 5 radians a second one full wipe takes about 1.26 seconds.
  const Vec3 stroke = CLOTH_ANIMATION_RADIUS * (ToolObj()->Right() + ToolObj()->Up());
  for (float elapsed = 0; elapsed < CLOTH_ANIMATION_TIME; co_await NextFrame()) {
    elapsed += Clock::Step();
    ToolObj()->SetPosition(place.position + std::cos(elapsed * kRadiansASecond) * stroke);
  }
  co_await Seconds(0.2);
}

}  // namespace brindlow
