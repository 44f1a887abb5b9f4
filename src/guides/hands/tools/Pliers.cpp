/*
 * Flies the pliers to the part, plays the opening and closing of the jaws, draws the tool back and
 * fades it out.
 */
#include "guides/hands/tools/Pliers.h"

#include "engine/data/Fields.h"
#include "engine/render/Animator.h"

using namespace engine;

namespace brindlow {

COMPONENT(Pliers, BASE(Tool), FIELD(animator_).Required())

Tool::Handling Pliers::GetHandling() const {
  return {.castRadius = 0.02f,
          .steamVR = {{0.009f, 0.01f, -0.073f}, {-15.57f, 101, 75}},
          .others = {{0.011f, -0.003f, -0.008f}, {-4.747f, 97.062f, 43.862f}}};
}

Routine Pliers::ManageAnimation(ActivatorType, Pose place) {
  constexpr double kOpening = 0.633, kPause = 0.25, kClosing = 0.56;    // seconds
  constexpr float kPull = 0.03f, kPullSpeed = 0.05f, kArrived = 0.01f;  // metres
  co_await FlyTo(place, {MOVE_SPEED, ROTATE_SPEED});
  animator_->SetEnabled(true);
  animator_->SetTrigger("Open");
  // The animator is not asked whether it has finished, so these waits have to fit its clips: 0.633
  // + 0.25 = 0.883 seconds before closing.
  co_await Seconds(kOpening + kPause);
  animator_->SetTrigger("Close");
  co_await Seconds(kClosing);
  const Pose pulled{place.position - kPull * ToolObj()->Up(), place.rotation};
  // Stops a centimetre short of the target, so the pull covers about 2 of the 3 centimetres, in
  // 0.4 seconds.
  while (glm::distance(ToolObj()->Position(), pulled.position) > kArrived) {
    MoveTo(pulled, kPullSpeed, 0);
    co_await NextFrame();
  }
  co_await FadeToolOut();
}

// The work may have been broken off while the jaws were open.
void Pliers::OnReturned() {
  animator_->SetTrigger("Shut");
}

}  // namespace brindlow
