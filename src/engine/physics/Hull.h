#pragma once

#include <array>
#include <optional>

#include "engine/math/Types.h"

namespace engine {

// A convex solid in the world: the convex hull of its points, grown by `radius`. One point makes a sphere, two a
// capsule, eight a box.
struct Hull {
  std::array<Vec3, 8> points;
  int count = 0;
  float radius = 0;

  static Hull Sphere(Vec3 centre, float radius) { return {{centre}, 1, radius}; }
  static Hull Triangle(Vec3 a, Vec3 b, Vec3 c) { return {{a, b, c}, 3, 0}; }
  // The unit cube from -1 to 1 as `toWorld` places it.
  static Hull Box(const Mat4& toWorld);

  Bounds Limits() const;
};

bool Overlap(const Hull& a, const Hull& b);

Vec3 ClosestOnSegment(Vec3 point, Vec3 a, Vec3 b);
Vec3 ClosestOnTriangle(Vec3 point, Vec3 a, Vec3 b, Vec3 c);

// The distance at which a ray from outside enters a capsule, or a sphere when a equals b.
std::optional<float> EnterCapsule(const Ray& ray, Vec3 a, Vec3 b, float radius);

}  // namespace engine
