/*
 * Computes positions in double precision by applying the local transforms from the object upwards,
 * up to the ancestor or the root.
 */
#include "inspection/measuring/PrecisePoint.h"

namespace brindlow {

glm::dvec3 PrecisePosition(const engine::SceneObject& object) {
  return PrecisePositionIn(object, nullptr);
}

glm::dvec3 PrecisePositionIn(const engine::SceneObject& object, const engine::SceneObject* ancestor) {
  glm::dvec3 point(0);
  for (const engine::SceneObject* step = &object; step && step != ancestor; step = step->Parent()) {
    // Widening a float quaternion leaves its length slightly off 1, so it is normalised again in
    // double precision.
    const glm::dquat rotation = glm::normalize(glm::dquat(step->LocalRotation()));
    point = glm::dvec3(step->LocalPosition()) + rotation * (glm::dvec3(step->LocalScale()) * point);
  }
  return point;
}

}  // namespace brindlow
