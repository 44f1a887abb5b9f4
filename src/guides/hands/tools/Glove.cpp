/*
 * Gives the glove its place in the hand, the same for both kinds of controller, and a work routine
 * that merely waits one frame.
 */
#include "guides/hands/tools/Glove.h"

#include "engine/data/Fields.h"

using namespace engine;

namespace brindlow {

COMPONENT(Glove, BASE(Tool))

Tool::Handling Glove::GetHandling() const {
  const Offset offset{{0.0166f, -0.0316f, -0.11f}, {-5.927f, 91.71f, 132.53f}};
  return {.castRadius = 0.1f, .steamVR = offset, .others = offset};
}

Routine Glove::ManageAnimation(ActivatorType, Pose) {
  co_await NextFrame();
}

}  // namespace brindlow
