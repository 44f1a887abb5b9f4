/*
 * Tests and corrects poses against the locks and limits in a TransformConstraints.
 * EnsureObjectIsWithinConstraints writes locked axes back to the object, whereas the rotation
 * functions take a quaternion and return a corrected one. Those treat each axis alone, through the
 * tangent of its half angle, and leave the choice of the permitted angle to GetClampedValue.
 */
#include "layoutmodel/constraints/ConstraintRules.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Math.h"

namespace brindlow::ConstraintRules {

using engine::Quat;
using engine::Vec3;

namespace {

constexpr auto Index = TransformConstraints::Index;

Vec3 ReferencePosition(const TransformConstraints& constraints) {
  return constraints.UseLocalOriginalPositions ? constraints.LocalOriginalPosInGlobal()
                                               : constraints.OriginalPosition();
}

Vec3 ReferenceAngles(const TransformConstraints& constraints) {
  return constraints.UseLocalOriginalPositions ? engine::ToAngles(constraints.LocalOriginalRotInGlobal())
                                               : constraints.OriginalRotationEuler();
}

Vec3 VectorPart(Quat q) {
  return {q.x, q.y, q.z};
}

// Adding the original angle to both ends may round their distance to a little below 360.
bool IsFullCircle(Range range) {
  return range.max - range.min > 359.999f;
}

// 360 itself stays as it is, because GetClampedValue tests for an end at exactly 360.
float WrapEnd(float degrees) {
  return degrees < 0 || degrees > 360 ? engine::WrapAngle(degrees) : degrees;
}

}  // namespace

bool ObjectObeysManipConstraint(const IConstrainable& object, Axis axis) {
  const TransformConstraints& constraints = *object.Constraints();
  return !constraints.LockManipulationIn(axis) ||
         object.Transform()->Position()[Index(axis)] == ReferencePosition(constraints)[Index(axis)];
}

bool ObjectObeysRotateConstraint(const IConstrainable& object, Axis axis) {
  const TransformConstraints& constraints = *object.Constraints();
  return !constraints.LockRotationIn(axis) || VectorPart(object.Transform()->Rotation())[Index(axis)] ==
                                                  VectorPart(constraints.OriginalRotation())[Index(axis)];
}

void EnsureObjectIsWithinConstraints(const IConstrainable& object) {
  const TransformConstraints& constraints = *object.Constraints();
  engine::SceneObject& transform = *object.Transform();
  for (const Axis axis : TransformConstraints::kAxes) {
    if (ObjectObeysManipConstraint(object, axis)) continue;
    // The pose is read anew for each axis, so that corrections already made to other axes are
    // kept.
    Vec3 position = transform.Position();
    position[Index(axis)] = ReferencePosition(constraints)[Index(axis)];
    transform.SetPosition(position);
  }
  for (const Axis axis : TransformConstraints::kAxes) {
    if (ObjectObeysRotateConstraint(object, axis)) continue;
    Vec3 angles = transform.Angles();
    angles[Index(axis)] = ReferenceAngles(constraints)[Index(axis)];
    transform.SetAngles(angles);
  }
}

float GetClampedValue(float value, float min, float max) {
  if (min == max) return min;
  const float v = value < 0 ? value + 360 : value;
  // With 300..60, the value 350 is inside and stays. 100 is 200 away from 300 and 40 from 60, so
  // it becomes 60; at 180 both are equally far and the lower end, 300, wins.
  if (min > max) {
    const float low = std::min(std::max(v, min), 360.0f), high = std::min(std::max(v, 0.0f), max);
    return std::abs(v - low) <= std::abs(v - high) ? low : high;
  }
  if (!(min < max)) return v;
  // A range that ends at 360 can also be entered from 0: with 90..360, 60 goes to 90 but 30 goes
  // to 360. The next line mirrors this for a range that starts at 0: with 0..90, 300 goes to 0.
  if (v < min) return max != 360 || std::abs(v - min) < std::abs(v) ? min : 360;
  if (v > max) return min != 0 || std::abs(v - max) < std::abs(v - 360) ? max : min;
  return v;
}

Quat ClampRotation(Quat q, const std::array<Range, 3>& ranges) {
  constexpr float kLeastW = 1e-6f;  // w is 0 at half a turn
  // Dividing by w turns each component into the tangent of half that axis's angle. The least w
  // avoids a division by zero and keeps the sign.
  Vec3 tangents = VectorPart(q) / (std::abs(q.w) < kLeastW ? std::copysign(kLeastW, q.w) : q.w);
  for (int axis = 0; axis < 3; ++axis) {
    // Must be asked before the ends are wrapped: 30..390 could otherwise shrink to a single angle,
    // which GetClampedValue returns for any input.
    if (IsFullCircle(ranges[axis])) continue;
    const float angle = 2 * glm::degrees(std::atan(tangents[axis]));
    const float clamped = GetClampedValue(angle, WrapEnd(ranges[axis].min), WrapEnd(ranges[axis].max));
    // GetClampedValue returns -30 as 330 when it is allowed. That is the same turn, so the tangent
    // stays untouched.
    if (clamped != angle && clamped != angle + 360) tangents[axis] = std::tan(glm::radians(clamped / 2));
  }
  return {1, tangents.x, tangents.y, tangents.z};
}

Quat ClampRotation(Quat q, const TransformConstraints& constraints) {
  std::array<Range, 3> ranges;
  for (const Axis axis : TransformConstraints::kAxes) {
    const float original = constraints.OriginalRotationEuler()[Index(axis)];
    // Equal ends make GetClampedValue return the original angle whatever the input.
    ranges[Index(axis)] = constraints.LockRotationIn(axis) ? Range{original, original} : constraints.GlobalRange(axis);
  }
  return ClampRotation(q, ranges);
}

Quat LimitedRotation(Quat rotation, const TransformConstraints& constraints) {
  if (!constraints.HasRotationalLimits()) return rotation;
  const Quat original = engine::Normalized(constraints.OriginalRotation());
  // Clamps only the turn away from the original, then adds it back. With an original of 90 about Y
  // and limits 0..45, a rotation of 150 is a turn of 60, held to 45, which gives 135. Locks are
  // not considered here.
  const Quat turn = ClampRotation(
      glm::inverse(original) * rotation,
      {constraints.LocalRange(Axis::X), constraints.LocalRange(Axis::Y), constraints.LocalRange(Axis::Z)});
  return engine::Normalized(original * engine::Normalized(turn));
}

}  // namespace brindlow::ConstraintRules
