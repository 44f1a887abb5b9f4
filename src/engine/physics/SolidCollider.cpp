/*
 * Answers point, ray and overlap queries from one hull, which WorldHull() builds anew for each
 * call. The point and ray queries take it as a segment with a radius, and a single point as a
 * segment of no length.
 */
#include "engine/physics/SolidCollider.h"

namespace engine {

// Here for round solids, of one point or two.
Vec3 SolidCollider::ClosestPoint(Vec3 point) const {
  Hull hull = WorldHull();
  Vec3 core = ClosestOnSegment(point, hull.points[0], hull.points[hull.count - 1]);
  float distance = glm::distance(point, core);
  // A point inside comes back unchanged.
  return distance > hull.radius ? core + (point - core) * (hull.radius / distance) : point;
}

std::optional<Collider::Entry> SolidCollider::Enter(const Ray& ray, float length) const {
  Hull hull = WorldHull();
  Vec3 a = hull.points[0], b = hull.points[hull.count - 1];
  std::optional<float> distance = EnterCapsule(ray, a, b, hull.radius);
  // A zero radius counts as a miss, which also keeps the division for the normal from zero.
  if (!distance || *distance > length || hull.radius == 0) return std::nullopt;
  Vec3 point = ray.At(*distance);
  return Entry{*distance, (point - ClosestOnSegment(point, a, b)) / hull.radius};
}

bool SolidCollider::AnyPiece(const Bounds& near, const HullTest& test) const {
  Hull hull = WorldHull();
  return hull.Limits().Intersects(near) && test(hull);
}

}  // namespace engine
