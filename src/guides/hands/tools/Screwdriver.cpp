/*
 * Flies the screwdriver to the screw, spins it on the spot in the direction the activator's type
 * asks for, and fades it out.
 */
#include "guides/hands/tools/Screwdriver.h"

#include "engine/core/Clock.h"
#include "engine/data/Fields.h"

using namespace engine;

namespace brindlow {

COMPONENT(Screwdriver, BASE(Tool))

Tool::Handling Screwdriver::GetHandling() const {
  return {.castRadius = 0.02f,
          .steamVR = {{0.004f, 0.008f, -0.096f}, {-8.496f, 3.4f, -3.633f}},
          .others = {{0.014f, -0.029f, -0.0323f}, {-44.864f, 1.81f, 2.393f}}};
}

Routine Screwdriver::ManageAnimation(ActivatorType type, Pose place) {
  const bool isClockwise =
      type == ActivatorType::FlatScrewdriverClockwise || type == ActivatorType::PhillipsScrewdriverClockwise;
  co_await FlyTo(place, {MOVE_SPEED, ROTATE_SPEED, 0.005f, 1e-5f});
  for (float elapsed = 0; elapsed < ROTATE_TIME; elapsed += Clock::Step()) {
    // Clockwise is a negative angle about the forward axis; any type other than the two clockwise
    // ones turns the other way. At 60 frames a second this makes about 180 degrees.
    ToolObj()->RotateAround(place.position, ToolObj()->Forward(), isClockwise ? -ROTATE_SPEED : ROTATE_SPEED);
    co_await NextFrame();
  }
  co_await Seconds(0.1);
  co_await FadeToolOut();
}

}  // namespace brindlow
