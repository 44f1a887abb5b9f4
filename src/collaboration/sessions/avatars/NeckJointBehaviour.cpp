/*
 * Eases a stored world rotation towards the parent's yaw late in each frame, and sets it whole,
 * which drops the parent's pitch and roll.
 */
#include "collaboration/sessions/avatars/NeckJointBehaviour.h"

#include "engine/data/Fields.h"
#include "engine/math/Math.h"

namespace brindlow {

COMPONENT(NeckJointBehaviour, FIELD(speed_))

void NeckJointBehaviour::OnLateUpdate() {
  const engine::Quat heading = engine::AngleAxis(Owner().Parent()->Angles().y, engine::kUp);
  rotation_ = engine::Slerp(rotation_, heading, engine::Clock::Step() * speed_);
  Owner().SetRotation(rotation_);
}

}  // namespace brindlow
