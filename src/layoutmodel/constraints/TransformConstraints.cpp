/*
 * Stores the reference pose of an object with its locks and limits, and answers questions about
 * them without moving anything. The pose is kept twice, in the world and under the parent; the
 * local copy follows the parent when it is converted back. The limit setters work with
 * DisallowOtherAxisLimits to keep at most one axis limited.
 */
#include "layoutmodel/constraints/TransformConstraints.h"

#include "engine/math/Math.h"

namespace brindlow {

using engine::Quat;
using engine::Vec3;

TransformConstraints::TransformConstraints(Vec3 globalStartingPos, Quat globalStartingRot, engine::SceneObject* parent,
                                           Vec3 localStartingPos, Quat localStartingRot)
    : parent_(parent),
      original_{globalStartingPos, globalStartingRot},
      localOriginal_{localStartingPos, localStartingRot} {}

TransformConstraints::TransformConstraints(const engine::SceneObject& object)
    : TransformConstraints(object.Position(), object.Rotation(), object.Parent(), object.LocalPosition(),
                           object.LocalRotation()) {}

Vec3 TransformConstraints::OriginalRotationEuler() const {
  return engine::ToAngles(engine::Normalized(original_.rotation));
}

// Uses the parent's present pose, so the result changes as the parent moves. Without a parent the
// local pose counts as a world pose.
Vec3 TransformConstraints::LocalOriginalPosInGlobal() const {
  return parent_ ? parent_->ToWorld(localOriginal_.position) : localOriginal_.position;
}

Quat TransformConstraints::LocalOriginalRotInGlobal() const {
  return parent_ ? parent_->Rotation() * localOriginal_.rotation : localOriginal_.rotation;
}

void TransformConstraints::SetOriginalPose(engine::Pose pose) {
  original_ = localOriginal_ = pose;
  // Converts with the parent of this moment. SetParent does not recompute the local pose, so a new
  // parent has to be set before this call.
  if (parent_) localOriginal_ = {parent_->ToLocal(pose.position), glm::inverse(parent_->Rotation()) * pose.rotation};
}

bool TransformConstraints::HasMConstraint() const {
  return manipulationLocks_[0] || manipulationLocks_[1] || manipulationLocks_[2];
}

bool TransformConstraints::HasRotationalLock() const {
  return rotationLocks_[0] || rotationLocks_[1] || rotationLocks_[2];
}

bool TransformConstraints::HasRotationalLimits() const {
  return LimitRotationInX() || LimitRotationInY() || LimitRotationInZ();
}

bool TransformConstraints::HasRConstraint() const {
  return HasRotationalLimits() || HasRotationalLock() || pivotType_ != RotationPivot::Centre;
}

// The original pose, UseLocalOriginalPositions and the scaling and sectioning permissions stay as
// they are.
void TransformConstraints::ResetConstraints() {
  pivotType_ = RotationPivot::Centre;
  manipulationLocks_ = rotationLocks_ = {};
  rotationLimits_.fill({});
}

bool TransformConstraints::LimitRotationIn(Axis axis) const {
  return LocalRange(axis).min != 0 || LocalRange(axis).max != 360;
}

// An original angle of 350 with limits 0..30 gives 350..380. Users that need 0..360 must wrap the
// ends themselves.
TransformConstraints::Range TransformConstraints::GlobalRange(Axis axis) const {
  const float original = OriginalRotationEuler()[Index(axis)];
  return {original + LocalRange(axis).min, original + LocalRange(axis).max};
}

void TransformConstraints::ConstrainRotation(Axis axis, bool isLocked) {
  rotationLocks_[Index(axis)] = isLocked;
  // The limits go when the axis is unlocked too, unlike with LockRotation, which leaves them
  // alone.
  rotationLimits_[Index(axis)] = {};
}

void TransformConstraints::SetMinLimit(Axis axis, float min) {
  rotationLimits_[Index(axis)].min = min;
  // Has to follow the assignment, since it looks at the new limit. With X at 0..90, a minimum of
  // 10 for Y sets X back to 0..360.
  DisallowOtherAxisLimits(axis);
}

void TransformConstraints::SetMaxLimit(Axis axis, float max) {
  rotationLimits_[Index(axis)].max = max;
  DisallowOtherAxisLimits(axis);
}

void TransformConstraints::DisallowOtherAxisLimits(Axis axis) {
  // An axis that is back at the full 0..360 limits nothing, so the others may keep their ranges.
  if (!LimitRotationIn(axis)) return;
  for (const Axis other : kAxes)
    if (other != axis) rotationLimits_[Index(other)] = {};
}

}  // namespace brindlow
