// Rotations, tolerances, interpolation and smoothing. Angles are in degrees.
#pragma once

#include <limits>
#include <optional>

#include "engine/math/Types.h"

namespace engine {

// Equality within tolerances ------------------------------------------------------------------

bool AreEqual(Vec3 a, Vec3 b);  // closer than 1e-5
bool AreEqual(Quat a, Quat b);  // by component: a quaternion and its negative differ

// Numbers -------------------------------------------------------------------------------------

int RoundToInt(double value);  // halves to even; beyond the range of int the nearest one
inline float Clamp01(float value) {
  return value < 0 ? 0 : value > 1 ? 1 : value;
}
float Repeat(float value, float length);    // wrapped into [0, length)
float PingPong(float value, float length);  // up and down between 0 and length
float WrapAngle(float degrees);             // into [0, 360)
float AngleFromTo(float from, float to);    // the shortest way, in (-180, 180]

// Vectors -------------------------------------------------------------------------------------

Vec3 Normalized(Vec3 vector);                   // zero for one no longer than 1e-5
Vec3 ProjectOnPlane(Vec3 vector, Vec3 normal);  // the normal may have any length; a zero one changes nothing
float AngleBetween(Vec3 a, Vec3 b);
float SignedAngle(Vec3 from, Vec3 to, Vec3 axis);  // positive when turning about `axis` leads from one to the other

// Rotations -----------------------------------------------------------------------------------

Quat FromAngles(Vec3 degrees);  // turned about z first, then x, then y
Vec3 ToAngles(Quat rotation);   // each in [0, 360)
Quat AngleAxis(float degrees, Vec3 axis);
Quat LookRotation(Vec3 forward, Vec3 up = kUp);  // no rotation for a zero vector
Quat FromTo(Vec3 from, Vec3 to);                 // the shortest turn
Quat Normalized(Quat rotation);                  // no rotation for a zero one
float AngleBetween(Quat a, Quat b);

// Interpolation: `t` is held within 0 and 1 ------------------------------------------------------

template <class T>
T Lerp(const T& a, const T& b, float t) {
  return a + (b - a) * Clamp01(t);
}
inline Color Lerp(const Color& a, const Color& b, float t) {
  return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)};
}
Quat Lerp(const Quat& a, const Quat& b, float t);  // normalised, the shorter way
Quat Slerp(Quat a, Quat b, float t);
Vec3 Slerp(Vec3 a, Vec3 b, float t);               // turns the direction, lerps the length
float LerpAngle(float a, float b, float t);        // the shorter way round
float InverseLerp(float a, float b, float value);  // where `value` lies between a and b, 0 to 1
float SmoothStep(float a, float b, float t);

// Steps towards a target that never go past it ---------------------------------------------------

float MoveTowards(float current, float target, float step);
Vec3 MoveTowards(Vec3 current, Vec3 target, float step);
float TurnTowards(float current, float target, float degrees);
Quat TurnTowards(Quat current, Quat target, float degrees);

// A critically damped spring: it is near the target after about `seconds`. The caller keeps `speed`, zero at first,
// from frame to frame, and gives the frame's step.
constexpr float kNoSpeedLimit = std::numeric_limits<float>::infinity();
float SmoothDamp(float current, float target, float& speed, float seconds, float step, float maxSpeed = kNoSpeedLimit);
Vec3 SmoothDamp(Vec3 current, Vec3 target, Vec3& speed, float seconds, float step, float maxSpeed = kNoSpeedLimit);
float SmoothDampAngle(float current, float target, float& speed, float seconds, float step,
                      float maxSpeed = kNoSpeedLimit);

// Boxes, planes, rays -------------------------------------------------------------------------

// The points p with dot(normal, p) + distance = 0.
struct Plane {
  Vec3 normal = kUp;
  float distance = 0;

  static Plane At(Vec3 point, Vec3 normal) { return {normal, -glm::dot(normal, point)}; }
  float DistanceTo(Vec3 point) const { return glm::dot(normal, point) + distance; }  // positive on the normal's side
  Vec3 Closest(Vec3 point) const { return point - normal * DistanceTo(point); }
};

// Along the ray, from 0; none when it misses. A ray that starts inside a box hits at 0.
std::optional<float> Hit(const Ray& ray, const Plane& plane);
std::optional<float> Hit(const Ray& ray, const Bounds& box);
Vec3 Closest(const Bounds& box, Vec3 point);                // `point` itself when inside
Bounds Transformed(const Bounds& box, const Mat4& matrix);  // the box around the turned one

}  // namespace engine
