// Vectors, rotations, colours and boxes. Space is left-handed: x right, y up, z forward; metres, degrees, 32-bit
// floats. Front faces are clockwise.
#pragma once

#include <limits>

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

namespace engine {

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Int2 = glm::ivec2;
using Quat = glm::quat;  // constructed as (w, x, y, z)
using Mat3 = glm::mat3;
using Mat4 = glm::mat4;  // columns first

inline const Vec3 kRight{1, 0, 0};
inline const Vec3 kUp{0, 1, 0};
inline const Vec3 kForward{0, 0, 1};
inline const Quat kNoRotation{1, 0, 0, 0};

// As shown on a screen and in colour pickers (sRGB), 0..1, more for what shines; not premultiplied. The renderer
// converts it to linear light.
struct Color {
  float r = 1, g = 1, b = 1, a = 1;
  friend bool operator==(const Color&, const Color&) = default;
};

struct Pose {
  Vec3 position{0};
  Quat rotation = kNoRotation;
};

struct Ray {
  Vec3 origin{0};
  Vec3 direction = kForward;  // of length 1
  Vec3 At(float distance) const { return origin + direction * distance; }
};

// An axis-aligned box. A new one is empty, and growing it by a point or box gives just that.
struct Bounds {
  Vec3 min{std::numeric_limits<float>::max()};
  Vec3 max{std::numeric_limits<float>::lowest()};

  static Bounds Around(Vec3 centre, Vec3 size) { return {centre - size * 0.5f, centre + size * 0.5f}; }
  bool IsEmpty() const { return min.x > max.x || min.y > max.y || min.z > max.z; }
  Vec3 Centre() const { return (min + max) * 0.5f; }
  Vec3 Size() const { return max - min; }
  Vec3 Extents() const { return (max - min) * 0.5f; }
  void Grow(Vec3 point) {
    min = glm::min(min, point);
    max = glm::max(max, point);
  }
  void Grow(const Bounds& other) {
    min = glm::min(min, other.min);
    max = glm::max(max, other.max);
  }
  bool Contains(Vec3 p) const {
    return p.x >= min.x && p.y >= min.y && p.z >= min.z && p.x <= max.x && p.y <= max.y && p.z <= max.z;
  }
  bool Intersects(const Bounds& o) const {
    return min.x <= o.max.x && max.x >= o.min.x && min.y <= o.max.y && max.y >= o.min.y && min.z <= o.max.z &&
           max.z >= o.min.z;
  }
};

}  // namespace engine
