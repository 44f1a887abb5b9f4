/*
 * Turns an upright capsule into a world hull of two points with a radius around them.
 */
#include "engine/physics/CapsuleCollider.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"

namespace engine {

COMPONENT(CapsuleCollider, BASE(Collider), FIELD(centre_), FIELD(radius_), FIELD(height_))

void CapsuleCollider::SetRadius(float radius) {
  radius_ = radius;
  ShapeChanged();
}

Hull CapsuleCollider::WorldHull() const {
  const Mat4& toWorld = Owner().LocalToWorld();
  Vec3 centre(toWorld * Vec4(centre_, 1));
  Vec3 up(toWorld[1]);
  float length = glm::length(up);
  float radius = std::abs(radius_) * std::max(glm::length(Vec3(toWorld[0])), glm::length(Vec3(toWorld[2])));
  // From the centre to either point: height 2 and radius 0.5 at scale 1 give 0.5. At 0 the points
  // coincide and a sphere remains.
  float reach = std::max(std::abs(height_) * length * 0.5f - radius, 0.f);
  Vec3 end = length > 0 ? up * (reach / length) : Vec3(0);
  return {{centre - end, centre + end}, 2, radius};
}

}  // namespace engine
