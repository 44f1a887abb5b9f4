/*
 * Does the arithmetic behind rotations, smoothing and hit tests, with the degenerate inputs caught
 * first: zero vectors, opposite directions, cosines rounded past 1. Vector Slerp and TurnTowards
 * for rotations both go through the quaternion Slerp, and angles are blended by way of
 * AngleFromTo. The three SmoothDamp forms share one spring, whose speed lives with the caller.
 */
#include "engine/math/Math.h"

namespace engine {
namespace {

constexpr float kShortest = 1e-5f;
// Compared with the dot product of two unit quaternions, the cosine of half the turn between them:
// above it they are less than about 0.16 degrees apart.
constexpr float kSameRotation = 0.999999f;

float ArcCosine(float cosine) {
  // Rounding can push a cosine just past 1, for which acos gives NaN.
  return glm::degrees(std::acos(std::clamp(cosine, -1.0f, 1.0f)));
}

// Any vector across the given one, of length 1.
Vec3 Across(Vec3 vector) {
  // The cross product with a nearly parallel vector is close to zero, so a vector mostly along x
  // is crossed with up instead.
  const Vec3 other = std::abs(vector.x) < 0.9f * glm::length(vector) ? kRight : kUp;
  return glm::normalize(glm::cross(vector, other));
}

template <class T>
float Length(const T& value) {
  if constexpr (std::is_same_v<T, float>)
    return std::abs(value);
  else
    return glm::length(value);
}
template <class T>
float Dot(const T& a, const T& b) {
  if constexpr (std::is_same_v<T, float>)
    return a * b;
  else
    return glm::dot(a, b);
}

// One step of the spring's exact solution, with decay approximated. From 0 towards 10 at rest,
// with seconds 1 and step 0.1: omega is 2, decay about 0.819, pull -2, so it moves to 10 - 12 *
// 0.819, about 0.17, and speed becomes about 3.3.
template <class T>
T Damp(T current, T target, T& speed, float seconds, float step, float maxSpeed) {
  if (step <= 0) return current;
  seconds = std::max(seconds, 0.0001f);
  const float omega = 2 / seconds;
  const float x = omega * step;
  const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);  // close to exp(-x)

  T change = current - target;
  // Shortening the distance the spring feels is what limits its speed; held is the nearer target
  // that results.
  const float farthest = maxSpeed * seconds;
  const float distance = Length(change);
  if (distance > farthest) change *= farthest / distance;
  const T held = current - change;

  const T pull = (speed + change * omega) * step;
  speed = (speed - pull * omega) * decay;
  const T moved = held + (change + pull) * decay;
  // Positive only when moved lies beyond the real target, as seen from current: 0 to 10 reaching
  // 10.5 gives 10 * 0.5.
  if (Dot(target - current, moved - target) <= 0) return moved;
  speed = T(0);  // it would go past the target
  return target;
}

}  // namespace

bool AreEqual(Vec3 a, Vec3 b) {
  const Vec3 difference = a - b;
  return glm::dot(difference, difference) < 1e-10f;
}
bool AreEqual(Quat a, Quat b) {
  return glm::dot(a, b) > kSameRotation;
}

// Numbers -------------------------------------------------------------------------------------

int RoundToInt(double value) {
  // clamp would let NaN through, and converting that to int is undefined.
  if (std::isnan(value)) return 0;
  constexpr double kLeast = std::numeric_limits<int>::min(), kMost = std::numeric_limits<int>::max();
  return static_cast<int>(std::clamp(std::nearbyint(value), kLeast, kMost));
}

float Repeat(float value, float length) {
  const float wrapped = value - std::floor(value / length) * length;
  // A tiny negative value can round up to length itself: -1e-9 wrapped at 360 gives 360, which
  // must become 0.
  return wrapped >= length || wrapped < 0 ? 0 : wrapped;
}
float PingPong(float value, float length) {
  // With length 1, a value of 1.5 is half a unit past the peak and gives 0.5.
  return length - std::abs(Repeat(value, length * 2) - length);
}
float WrapAngle(float degrees) {
  return Repeat(degrees, 360);
}
float AngleFromTo(float from, float to) {
  // From 350 to 10 the wrapped turn is 20; from 10 to 350 it is 340, returned as -20.
  const float turn = WrapAngle(to - from);
  return turn > 180 ? turn - 360 : turn;
}

// Vectors -------------------------------------------------------------------------------------

Vec3 Normalized(Vec3 vector) {
  const float length = glm::length(vector);
  return length > kShortest ? vector / length : Vec3(0);
}

Vec3 ProjectOnPlane(Vec3 vector, Vec3 normal) {
  const Vec3 unit = Normalized(normal);
  return vector - unit * glm::dot(vector, unit);
}

float AngleBetween(Vec3 a, Vec3 b) {
  const float lengths = std::sqrt(glm::dot(a, a) * glm::dot(b, b));
  return lengths < 1e-15f ? 0 : ArcCosine(glm::dot(a, b) / lengths);
}

float SignedAngle(Vec3 from, Vec3 to, Vec3 axis) {
  const float angle = AngleBetween(from, to);
  // The cross product points along the axis for a positive turn: forward to right about up gives
  // 90.
  return glm::dot(glm::cross(from, to), axis) < 0 ? -angle : angle;
}

// Rotations -----------------------------------------------------------------------------------

Quat FromAngles(Vec3 degrees) {
  const Vec3 half = glm::radians(degrees) * 0.5f;
  const Quat x(std::cos(half.x), std::sin(half.x), 0, 0);
  const Quat y(std::cos(half.y), 0, std::sin(half.y), 0);
  const Quat z(std::cos(half.z), 0, 0, std::sin(half.z));
  // The rightmost factor acts first. ToAngles takes its matrix apart by this same order, so the
  // two must change together.
  return y * x * z;
}

Vec3 ToAngles(Quat rotation) {
  const Mat3 m = glm::mat3_cast(glm::normalize(rotation));  // m[column][row]
  // The y part of the turned forward direction is minus the sine of the x angle.
  const float sine = std::clamp(-m[2][1], -1.0f, 1.0f);
  Vec3 radians(std::asin(sine), 0, 0);
  if (std::abs(sine) < 0.999999f) {
    radians.y = std::atan2(m[2][0], m[2][2]);
    radians.z = std::atan2(m[0][1], m[1][1]);
  } else {  // straight up or down: y and z turn about the same line
    // Only their combined turn can be told, so y takes it all and z stays 0.
    radians.y = std::atan2(-m[0][2], m[0][0]);
  }
  const Vec3 degrees = glm::degrees(radians);
  return {WrapAngle(degrees.x), WrapAngle(degrees.y), WrapAngle(degrees.z)};
}

Quat AngleAxis(float degrees, Vec3 axis) {
  const float length = glm::length(axis);
  return length <= kShortest ? kNoRotation : glm::angleAxis(glm::radians(degrees), axis / length);
}

Quat LookRotation(Vec3 forward, Vec3 up) {
  const Vec3 z = Normalized(forward);
  if (z == Vec3(0)) return kNoRotation;
  const Vec3 x = Normalized(glm::cross(up, z));
  // Up lies along the view or is zero, so it can't fix the roll; the shortest turn from forward
  // serves instead.
  if (x == Vec3(0)) return FromTo(kForward, z);
  return glm::normalize(glm::quat_cast(Mat3(x, glm::cross(z, x), z)));
}

Quat FromTo(Vec3 from, Vec3 to) {
  const float lengths = glm::length(from) * glm::length(to);
  if (lengths <= kShortest * kShortest) return kNoRotation;
  const float cosine = glm::dot(from, to) / lengths;
  // Opposite directions leave no single axis, and the sum below would be near zero. Half a turn
  // about any line across takes from to -from, and the small remaining turn follows.
  if (cosine < -kSameRotation) return FromTo(-from, to) * AngleAxis(180, Across(from));
  // The parts are cos and sin of the half angle, both scaled by twice its cosine, which
  // normalising removes. At 90 degrees they are 1 and a unit axis, so w becomes cos 45.
  return glm::normalize(Quat(1 + cosine, glm::cross(from, to) / lengths));
}

Quat Normalized(Quat rotation) {
  const float squared = glm::dot(rotation, rotation);
  if (squared < 1e-12f) return kNoRotation;
  // One already close to unit length comes back unchanged.
  return std::abs(squared - 1) < 1e-6f ? rotation : rotation * (1 / std::sqrt(squared));
}

float AngleBetween(Quat a, Quat b) {
  // A quaternion and its negative are the same rotation, so the sign is dropped.
  const float cosine = std::min(std::abs(glm::dot(a, b)), 1.0f);
  return cosine > kSameRotation ? 0 : 2 * ArcCosine(cosine);
}

// Interpolation -------------------------------------------------------------------------------

Quat Lerp(const Quat& a, const Quat& b, float t) {
  t = Clamp01(t);
  // Flipping b when the dot product is negative takes the shorter way round.
  return Normalized(a * (1 - t) + (glm::dot(a, b) < 0 ? -b : b) * t);
}

Quat Slerp(Quat a, Quat b, float t) {
  return Normalized(glm::slerp(a, b, Clamp01(t)));
}

Vec3 Slerp(Vec3 a, Vec3 b, float t) {
  t = Clamp01(t);
  const float lengthA = glm::length(a), lengthB = glm::length(b);
  // Too short to have a direction, so the vectors are blended directly.
  if (lengthA <= kShortest || lengthB <= kShortest) return Lerp(a, b, t);
  const Quat turn = Slerp(kNoRotation, FromTo(a, b), t);
  return turn * (a / lengthA) * Lerp(lengthA, lengthB, t);
}

float LerpAngle(float a, float b, float t) {
  // The result isn't wrapped: halfway from 350 to 10 is 360.
  return a + AngleFromTo(a, b) * Clamp01(t);
}
float InverseLerp(float a, float b, float value) {
  return a == b ? 0 : Clamp01((value - a) / (b - a));
}
float SmoothStep(float a, float b, float t) {
  t = Clamp01(t);
  return a + (b - a) * t * t * (3 - 2 * t);
}

// Steps ---------------------------------------------------------------------------------------

float MoveTowards(float current, float target, float step) {
  return std::abs(target - current) <= step ? target : current + std::copysign(step, target - current);
}

Vec3 MoveTowards(Vec3 current, Vec3 target, float step) {
  const float distance = glm::length(target - current);
  // The test for 0 keeps a negative step from dividing by zero.
  return distance <= step || distance == 0 ? target : current + (target - current) * (step / distance);
}

float TurnTowards(float current, float target, float degrees) {
  const float turn = AngleFromTo(current, target);
  return std::abs(turn) <= degrees ? target : current + std::copysign(degrees, turn);
}

Quat TurnTowards(Quat current, Quat target, float degrees) {
  const float angle = AngleBetween(current, target);
  // Angles that AngleBetween reports as 0 go straight to the target.
  return angle <= degrees || angle == 0 ? target : Slerp(current, target, degrees / angle);
}

float SmoothDamp(float current, float target, float& speed, float seconds, float step, float maxSpeed) {
  return Damp(current, target, speed, seconds, step, maxSpeed);
}
Vec3 SmoothDamp(Vec3 current, Vec3 target, Vec3& speed, float seconds, float step, float maxSpeed) {
  return Damp(current, target, speed, seconds, step, maxSpeed);
}
float SmoothDampAngle(float current, float target, float& speed, float seconds, float step, float maxSpeed) {
  // The target is restated near current, so 350 to 10 is damped towards 370 and never swings back
  // through 180.
  return Damp(current, current + AngleFromTo(current, target), speed, seconds, step, maxSpeed);
}

// Boxes, planes, rays -------------------------------------------------------------------------

std::optional<float> Hit(const Ray& ray, const Plane& plane) {
  const float approach = glm::dot(plane.normal, ray.direction);
  // Nearly parallel to the plane, where the division would blow up.
  if (std::abs(approach) < 1e-7f) return std::nullopt;
  // From 5 above a floor, straight down: -5 / -1 = 5. A negative result lies behind the origin.
  const float distance = -plane.DistanceTo(ray.origin) / approach;
  return distance >= 0 ? std::optional(distance) : std::nullopt;
}

std::optional<float> Hit(const Ray& ray, const Bounds& box) {
  // The ray is inside the box where its stretches between each pair of faces overlap. Starting
  // near at 0 gives 0 from inside and rejects boxes behind.
  float near = 0, far = std::numeric_limits<float>::infinity();
  for (int axis = 0; axis < 3; ++axis) {
    // Dividing would give 0 / 0 for an origin on a face, so a ray along the faces is only checked
    // for lying between them.
    if (ray.direction[axis] == 0) {
      if (ray.origin[axis] < box.min[axis] || ray.origin[axis] > box.max[axis]) return std::nullopt;
      continue;
    }
    const float a = (box.min[axis] - ray.origin[axis]) / ray.direction[axis];
    const float b = (box.max[axis] - ray.origin[axis]) / ray.direction[axis];
    near = std::max(near, std::min(a, b));
    far = std::min(far, std::max(a, b));
  }
  return near <= far ? std::optional(near) : std::nullopt;
}

Vec3 Closest(const Bounds& box, Vec3 point) {
  return glm::clamp(point, box.min, box.max);
}

Bounds Transformed(const Bounds& box, const Mat4& matrix) {
  // The extents of an empty box are negative and would turn into a real box below.
  if (box.IsEmpty()) return box;
  const Vec3 half = box.Extents();
  // Absolute columns give the farthest reach of the corners without visiting all eight: a half
  // size of 1 turned 45 degrees about y reaches about 1.41 in x and z.
  const Vec3 reach =
      glm::abs(Vec3(matrix[0])) * half.x + glm::abs(Vec3(matrix[1])) * half.y + glm::abs(Vec3(matrix[2])) * half.z;
  const Vec3 centre(matrix * Vec4(box.Centre(), 1));
  return {centre - reach, centre + reach};
}

}  // namespace engine
