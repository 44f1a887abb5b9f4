/*
 * Finds distances and overlaps between convex solids, and where rays enter capsules. Overlap
 * measures the distance between two sets of points and only then compares it with the sum of the
 * radii, so spheres and capsules need no shapes of their own. A point against a triangle goes to
 * ClosestOnTriangle, and other pairs are wrapped in PointCloud for Bullet's GJK solver. No state
 * is kept between calls.
 */
#include "engine/physics/Hull.h"

#include <BulletCollision/CollisionShapes/btConvexPointCloudShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>

namespace engine {
namespace {

// The points relative to `origin`, which preserves the precision of small solids far from the world's origin.
class PointCloud {
 public:
  PointCloud(const Hull& hull, Vec3 origin) {
    for (int i = 0; i < hull.count; ++i) {
      Vec3 point = hull.points[i] - origin;
      points_[i].setValue(point.x, point.y, point.z);
    }
    // The shape points into points_ instead of copying it, so a PointCloud has to stay where it
    // was made. False skips the shape's own bounding box, which the distance solver does not use.
    shape_.setPoints(points_, hull.count, false);
  }
  const btConvexPointCloudShape& Shape() const { return shape_; }

 private:
  btVector3 points_[8];
  btConvexPointCloudShape shape_;
};

// Needs a ray direction of length 1. With the centre 5 ahead on the ray and a radius of 2, towards
// is 5, beside is 0 and the entry is at 3. From inside the sphere the result would be negative, so
// there is none.
std::optional<float> EnterSphere(const Ray& ray, Vec3 centre, float radius) {
  Vec3 from = ray.origin - centre;
  float towards = -glm::dot(from, ray.direction);
  float beside = glm::length(from + ray.direction * towards);
  if (beside > radius) return std::nullopt;
  float distance = towards - std::sqrt(radius * radius - beside * beside);
  return distance >= 0 ? std::optional(distance) : std::nullopt;
}

}  // namespace

Hull Hull::Box(const Mat4& toWorld) {
  Hull hull;
  hull.count = 8;
  // The three low bits of i choose the signs: 5 is binary 101 and gives the corner (1, -1, 1).
  for (int i = 0; i < 8; ++i) hull.points[i] = Vec3(toWorld * Vec4(i & 1 ? 1 : -1, i & 2 ? 1 : -1, i & 4 ? 1 : -1, 1));
  return hull;
}

Bounds Hull::Limits() const {
  Bounds box;
  for (int i = 0; i < count; ++i) box.Grow(points[i]);
  return {box.min - radius, box.max + radius};
}

bool Overlap(const Hull& a, const Hull& b) {
  // With the smaller count first, the point and triangle case is checked one way round only. Equal
  // counts are not swapped, which ends the recursion.
  if (a.count > b.count) return Overlap(b, a);
  if (a.count == 1 && b.count == 3)
    return glm::distance(a.points[0], ClosestOnTriangle(a.points[0], b.points[0], b.points[1], b.points[2])) <=
           a.radius + b.radius;
  Vec3 origin = a.points[0];
  PointCloud first(a, origin), second(b, origin);
  btTransform here = btTransform::getIdentity();
  Vec3 apart = b.points[0] - origin;
  btVector3 guess(apart.x, apart.y, apart.z);
  // The solver needs a direction to start from, and first points that coincide would give it none.
  if (guess.isZero()) guess.setX(1);
  btGjkEpaSolver2::sResults results;
  // False means that the solver found no gap between the bare points, so the radii no longer
  // matter.
  if (!btGjkEpaSolver2::Distance(&first.Shape(), here, &second.Shape(), here, guess, results)) return true;
  return results.distance <= a.radius + b.radius;
}

Vec3 ClosestOnSegment(Vec3 point, Vec3 a, Vec3 b) {
  Vec3 along = b - a;
  float length2 = glm::dot(along, along);
  // The clamp keeps the result between the ends: on a segment from 0 to 10, a point at 12 gives
  // 1.2, cut to 1. A segment without length yields a.
  return length2 > 0 ? a + along * std::clamp(glm::dot(point - a, along) / length2, 0.f, 1.f) : a;
}

Vec3 ClosestOnTriangle(Vec3 point, Vec3 a, Vec3 b, Vec3 c) {
  Vec3 normal = glm::cross(b - a, c - a);
  float size2 = glm::dot(normal, normal);
  auto within = [&](Vec3 from, Vec3 to) { return glm::dot(glm::cross(to - from, point - from), normal) >= 0; };
  // The normal is not of length 1, and dividing by its squared length makes up for that. A
  // triangle without area fails the first test and is treated as its edges.
  if (size2 > 0 && within(a, b) && within(b, c) && within(c, a))
    return point - normal * (glm::dot(point - a, normal) / size2);
  Vec3 best = ClosestOnSegment(point, a, b);
  for (Vec3 other : {ClosestOnSegment(point, b, c), ClosestOnSegment(point, c, a)})
    if (glm::distance(point, other) < glm::distance(point, best)) best = other;
  return best;
}

std::optional<float> EnterCapsule(const Ray& ray, Vec3 a, Vec3 b, float radius) {
  if (glm::distance(ray.origin, ClosestOnSegment(ray.origin, a, b)) < radius) return std::nullopt;
  std::optional<float> first;
  for (Vec3 end : {a, b})
    if (auto distance = EnterSphere(ray, end, radius); distance && (!first || *distance < *first)) first = distance;

  // The side: the ray and the axis as seen along the axis.
  Vec3 axis = b - a;
  float length = glm::length(axis);
  if (length == 0) return first;
  axis /= length;
  Vec3 from = ray.origin - a;
  Vec3 across = ray.direction - axis * glm::dot(ray.direction, axis);
  Vec3 offset = from - axis * glm::dot(from, axis);
  float speed2 = glm::dot(across, across);
  // A ray along the axis can enter only through an end, and the divisions below would fail for it.
  if (speed2 < 1e-12f) return first;
  float nearest = -glm::dot(offset, across) / speed2;
  float beside = glm::length(offset + across * nearest);
  if (beside > radius) return first;
  // Seen along the axis the ray covers only the root of speed2 per unit of distance, so half the
  // chord is stretched by it. With radius 5, beside 3 and speed2 0.25, the half chord of 4 becomes
  // 8.
  float distance = nearest - std::sqrt((radius * radius - beside * beside) / speed2);
  float height = glm::dot(from + ray.direction * distance, axis);
  if (distance >= 0 && height >= 0 && height <= length && (!first || distance < *first)) first = distance;
  return first;
}

}  // namespace engine
