/*
 * Adds a small turn in each update, scaled by the time step so that the speed doesn't depend on
 * the frame rate.
 */
#include "shell/Rotate.h"

#include "engine/core/Clock.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"

namespace brindlow {

COMPONENT(Rotate)

void Rotate::OnUpdate() {
  constexpr float kDegreesPerSecond = 10;
  // A step of 0.02 seconds turns it by 0.2 degrees.
  Owner().SetLocalRotation(Owner().LocalRotation() *
                           engine::AngleAxis(kDegreesPerSecond * engine::Clock::Step(), engine::kUp));
}

}  // namespace brindlow
