/*
 * Sets its object's rotation back to none at each update, but writes it only when the angle
 * differs.
 */
#include "scenes/transition/QuadTreeStabilizer.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"

namespace brindlow {

COMPONENT(QuadTreeStabilizer)

void QuadTreeStabilizer::OnUpdate() {
  if (engine::AngleBetween(Owner().Rotation(), engine::kNoRotation) > 0) Owner().SetRotation(engine::kNoRotation);
}

}  // namespace brindlow
