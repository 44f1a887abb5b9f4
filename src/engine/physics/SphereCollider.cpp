/*
 * Turns a local centre and radius into a round hull in world space, read from the owner's matrix
 * at each call.
 */
#include "engine/physics/SphereCollider.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"

namespace engine {

COMPONENT(SphereCollider, BASE(Collider), FIELD(centre_), FIELD(radius_))

void SphereCollider::SetRadius(float radius) {
  radius_ = radius;
  ShapeChanged();
}

Hull SphereCollider::WorldHull() const {
  const Mat4& toWorld = Owner().LocalToWorld();
  // The columns' lengths are the scales: 1, 2 and 3 make a radius of 0.5 into 1.5.
  float scale = std::max({glm::length(Vec3(toWorld[0])), glm::length(Vec3(toWorld[1])), glm::length(Vec3(toWorld[2]))});
  return Hull::Sphere(Vec3(toWorld * Vec4(centre_, 1)), std::abs(radius_) * scale);
}

}  // namespace engine
