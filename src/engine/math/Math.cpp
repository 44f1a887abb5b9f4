#include "engine/math/Math.h"

namespace engine {
namespace {

constexpr float kShortest = 1e-5f;

float Wrapped(float degrees) {
  const float wrapped = std::fmod(degrees, 360.0f);
  const float positive = wrapped < 0 ? wrapped + 360.0f : wrapped;
  return positive >= 360.0f ? 0.0f : positive;
}

}  // namespace

Quat FromAngles(Vec3 degrees) {
  const Vec3 half = glm::radians(degrees) * 0.5f;
  const Quat x(std::cos(half.x), std::sin(half.x), 0, 0);
  const Quat y(std::cos(half.y), 0, std::sin(half.y), 0);
  const Quat z(std::cos(half.z), 0, 0, std::sin(half.z));
  return y * x * z;
}

Vec3 ToAngles(Quat rotation) {
  const Mat3 m = glm::mat3_cast(glm::normalize(rotation));  // m[column][row]
  const float sine = std::clamp(-m[2][1], -1.0f, 1.0f);
  Vec3 radians(std::asin(sine), 0, 0);
  if (std::abs(sine) < 0.999999f) {
    radians.y = std::atan2(m[2][0], m[2][2]);
    radians.z = std::atan2(m[0][1], m[1][1]);
  } else {  // straight up or down: y and z turn about the same line
    radians.y = std::atan2(-m[0][2], m[0][0]);
  }
  const Vec3 degrees = glm::degrees(radians);
  return {Wrapped(degrees.x), Wrapped(degrees.y), Wrapped(degrees.z)};
}

Quat AngleAxis(float degrees, Vec3 axis) {
  const float length = glm::length(axis);
  return length <= kShortest ? kNoRotation : glm::angleAxis(glm::radians(degrees), axis / length);
}

Quat LookRotation(Vec3 forward, Vec3 up) {
  const float length = glm::length(forward);
  if (length <= kShortest) return kNoRotation;
  const Vec3 z = forward / length;
  const Vec3 side = glm::cross(up, z);
  const float sideLength = glm::length(side);
  if (sideLength <= kShortest) return FromTo(kForward, z);
  const Vec3 x = side / sideLength;
  return glm::normalize(glm::quat_cast(Mat3(x, glm::cross(z, x), z)));
}

Quat FromTo(Vec3 from, Vec3 to) {
  const float lengths = glm::length(from) * glm::length(to);
  if (lengths <= kShortest * kShortest) return kNoRotation;
  const float cosine = glm::dot(from, to) / lengths;
  if (cosine < -0.999999f) {  // opposite: half a turn about any line across
    const Vec3 across = std::abs(from.x) < 0.9f * glm::length(from) ? glm::cross(kRight, from) : glm::cross(kUp, from);
    return AngleAxis(180, across);
  }
  return glm::normalize(Quat(1 + cosine, glm::cross(from, to) / lengths));
}

Quat Normalized(Quat rotation) {
  const float squared = glm::dot(rotation, rotation);
  if (squared < 1e-12f) return kNoRotation;
  return std::abs(squared - 1) < 1e-6f ? rotation : rotation * (1 / std::sqrt(squared));
}

}  // namespace engine
