/*
 * Flies the gun to the bolt, pushes it one centimetre along its barrel and draws it back, then
 * fades it out.
 */
#include "guides/hands/tools/PistolGun.h"

#include "engine/core/Clock.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"

using namespace engine;

namespace brindlow {

COMPONENT(PistolGun, BASE(Tool))

Tool::Handling PistolGun::GetHandling() const {
  return {.castRadius = 0.02f,
          .steamVR = {{0.006f, 0.002f, -0.102f}, {-22.9f, 3.07f, 89}},
          .others = {{0.013f, -0.032f, -0.036f}, {-114.2f, 171.8f, -89}}};
}

Routine PistolGun::ManageAnimation(ActivatorType, Pose place) {
  constexpr float kStroke = 0.01f;  // metres
  co_await FlyTo(place, {MOVE_SPEED, ROTATE_SPEED});
  co_await Seconds(0.1);
  // Taken after the flight, when the gun has its final rotation, so the stroke follows the barrel
  // as it sits on the bolt.
  const Vec3 pressed = place.position - kStroke * ToolObj()->Right();
  co_await Slide(place.position, pressed);
  co_await Slide(pressed, place.position);
  co_await Seconds(0.1);
  co_await FadeToolOut();
}

Routine PistolGun::Slide(Vec3 from, Vec3 to) {
  constexpr float kSeconds = 0.25f;
  for (float elapsed = 0; elapsed < kSeconds; co_await NextFrame()) {
    // Time is added before the gun is placed, so the last pass has a fraction of at least 1 and
    // does not stop short of the end.
    elapsed += Clock::Step();
    ToolObj()->SetPosition(Lerp(from, to, elapsed / kSeconds));
  }
}

}  // namespace brindlow
