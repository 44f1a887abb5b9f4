// Positions in double precision, for measuring. At 200 m from the origin a float has a resolution of 0.015 mm, which is
// 0.75 mm on a model at a scale of 1:50. So lengths are computed from local transforms, not from world positions.
#pragma once

#include "engine/core/SceneObject.h"

namespace brindlow {

glm::dvec3 PrecisePosition(const engine::SceneObject& object);
// The object's origin in the coordinates of one of its ancestors.
glm::dvec3 PrecisePositionIn(const engine::SceneObject& object, const engine::SceneObject* ancestor);

}  // namespace brindlow
