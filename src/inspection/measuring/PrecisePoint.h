// Places in double precision. A float steps by 0.015 mm at 200 m from the origin, which is 0.75 mm on a model that is
// zoomed out to a fiftieth; so lengths are worked out from the local transforms, never from world positions.
#pragma once

#include "engine/core/SceneObject.h"

namespace brindlow {

glm::dvec3 PrecisePosition(const engine::SceneObject& object);
// The object's origin in the coordinates of one of its ancestors.
glm::dvec3 PrecisePositionIn(const engine::SceneObject& object, const engine::SceneObject* ancestor);

}  // namespace brindlow
