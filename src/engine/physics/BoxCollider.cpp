/*
 * Derives a world hull, a nearest point and a ray's entry from a box given by centre and size in
 * the owner's space. The last two are worked out in that space, where the box is aligned with the
 * axes.
 */
#include "engine/physics/BoxCollider.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"

namespace engine {

COMPONENT(BoxCollider, BASE(Collider), FIELD(centre_), FIELD(size_))

void BoxCollider::SetCentre(Vec3 centre) {
  centre_ = centre;
  ShapeChanged();
}

void BoxCollider::SetSize(Vec3 size) {
  size_ = size;
  ShapeChanged();
}

Hull BoxCollider::WorldHull() const {
  Mat4 toWorld = Owner().LocalToWorld();
  // Needs the axes before the loop scales them to half the box's edges.
  toWorld[3] = toWorld * Vec4(centre_, 1);
  for (int axis = 0; axis < 3; ++axis) toWorld[axis] *= size_[axis] * 0.5f;
  return Hull::Box(toWorld);
}

Vec3 BoxCollider::ClosestPoint(Vec3 point) const {
  Vec3 half = glm::abs(size_) * 0.5f;
  return Owner().ToWorld(glm::clamp(Owner().ToLocal(point), centre_ - half, centre_ + half));
}

std::optional<Collider::Entry> BoxCollider::Enter(const Ray& ray, float length) const {
  Mat4 toLocal = Owner().WorldToLocal();
  Vec3 origin = Vec3(toLocal * Vec4(ray.origin, 1)) - centre_;
  // Not normalised, so that distances along the ray stay those of world space.
  Vec3 direction = Mat3(toLocal) * ray.direction;
  Vec3 half = glm::abs(size_) * 0.5f;
  // A ray that starts inside keeps a negative `enter` and gives no entry.
  float enter = -1, leave = length;
  Vec3 normal{0};
  for (int axis = 0; axis < 3; ++axis) {
    if (direction[axis] == 0) {
      if (std::abs(origin[axis]) > half[axis]) return std::nullopt;
      continue;
    }
    float side = direction[axis] > 0 ? -1.f : 1.f;  // the one that faces the ray
    float near = (side * half[axis] - origin[axis]) / direction[axis];
    float far = (-side * half[axis] - origin[axis]) / direction[axis];
    if (near > enter) {
      enter = near;
      normal = Vec3(0);
      normal[axis] = side;
    }
    leave = std::min(leave, far);
  }
  if (!(enter >= 0 && enter <= leave)) return std::nullopt;
  // Multiplying from the left applies the transpose of the inverse, which keeps the normal upright
  // on its side under uneven scales.
  return Entry{enter, glm::normalize(normal * Mat3(toLocal))};
}

}  // namespace engine
