#include "pathanalysis/display/UserPathGhostVisuals.h"

#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"

namespace brindlow {

COMPONENT(UserPathGhostVisuals, FIELD(headCamera_).Required(), FIELD(body_).Required())

// Uses the head's right axis, which still gives the heading when the head looks straight down.
void UserPathGhostVisuals::OnLateUpdate() {
  const engine::Vec3 heading = engine::Normalized(glm::cross(Owner().Right(), engine::kUp));
  if (heading != engine::Vec3(0)) body_->SetRotation(engine::LookRotation(heading, engine::kUp));
}

}  // namespace brindlow
