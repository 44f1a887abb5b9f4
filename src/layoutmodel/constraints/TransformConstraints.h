#pragma once

#include <array>

#include "engine/core/Ref.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

// How an object may be moved and turned: locks for each axis, a rotation range for at most one axis, and the
// pose that they refer to. ConstraintRules applies them.
class TransformConstraints {
 public:
  enum class RotationPivot { Pivot, Centre };  // the object's own origin, or the centre of the manipulation box
  enum class Axis { X, Y, Z };
  struct Range {  // degrees; one with min above max runs through 0
    float min = 0, max = 360;
  };

  TransformConstraints(engine::Vec3 globalStartingPos, engine::Quat globalStartingRot, engine::SceneObject* parent,
                       engine::Vec3 localStartingPos, engine::Quat localStartingRot);
  explicit TransformConstraints(const engine::SceneObject& object);  // at its present pose

  // Whether locks refer to the local original pose under the parent's present one, as in guides.
  bool UseLocalOriginalPositions = false;

  engine::SceneObject* Parent() const { return parent_; }
  void SetParent(engine::SceneObject* parent) { parent_ = parent; }
  engine::Vec3 OriginalPosition() const { return original_.position; }
  engine::Quat OriginalRotation() const { return original_.rotation; }
  engine::Vec3 OriginalRotationEuler() const;
  engine::Vec3 LocalOriginalPosition() const { return localOriginal_.position; }
  engine::Quat LocalOriginalRotation() const { return localOriginal_.rotation; }
  engine::Vec3 LocalOriginalPosInGlobal() const;
  engine::Quat LocalOriginalRotInGlobal() const;
  void SetOriginalPose(engine::Pose pose);  // in the world; locks and limits refer to it from now on

  RotationPivot PivotType() const { return pivotType_; }
  void SetPivotType(RotationPivot type) { pivotType_ = type; }
  bool CanScale() const { return canScale_; }
  bool CanSection() const { return canSection_; }
  void SetSectioningAllowed(bool isAllowed) { canSection_ = isAllowed; }

  bool HasMConstraint() const;
  bool HasRotationalLock() const;
  bool HasRotationalLimits() const;
  bool HasRConstraint() const;  // a pivot other than the centre counts too
  bool HasConstraint() const { return HasMConstraint() || HasRConstraint(); }
  void ResetConstraints();  // locks, limits and pivot

  // By axis --------------------------------------------------------------------------------------
  bool LockManipulationIn(Axis axis) const { return manipulationLocks_[Index(axis)]; }
  bool LockRotationIn(Axis axis) const { return rotationLocks_[Index(axis)]; }
  bool LimitRotationIn(Axis axis) const;
  Range LocalRange(Axis axis) const { return rotationLimits_[Index(axis)]; }  // from the original rotation
  Range GlobalRange(Axis axis) const;                                         // not wrapped: may exceed 360

  void LockManipulation(bool xAxis, bool yAxis, bool zAxis) { manipulationLocks_ = {xAxis, yAxis, zAxis}; }
  void LockRotation(bool xAxis, bool yAxis, bool zAxis) { rotationLocks_ = {xAxis, yAxis, zAxis}; }
  void ConstrainManipulation(Axis axis, bool isLocked) { manipulationLocks_[Index(axis)] = isLocked; }
  void ConstrainRotation(Axis axis, bool isLocked);  // also takes the axis's limits away
  // Stored as given. Limiting an axis frees the two others.
  void SetMinLimit(Axis axis, float min);
  void SetMaxLimit(Axis axis, float max);

  // The same by name, as LockManipulationInX, GlobalMinYRotation and SetZAxisMaxLimit ---------------
  // clang-format off
#define AXIS_MEMBERS(A)                                                                         \
  bool LockManipulationIn##A() const { return LockManipulationIn(Axis::A); }                    \
  bool LockRotationIn##A() const { return LockRotationIn(Axis::A); }                            \
  bool LimitRotationIn##A() const { return LimitRotationIn(Axis::A); }                          \
  float LocalMin##A##Rotation() const { return LocalRange(Axis::A).min; }                       \
  float LocalMax##A##Rotation() const { return LocalRange(Axis::A).max; }                       \
  float GlobalMin##A##Rotation() const { return GlobalRange(Axis::A).min; }                     \
  float GlobalMax##A##Rotation() const { return GlobalRange(Axis::A).max; }                     \
  void Constrain##A##AxisManipulation(bool isLocked) { ConstrainManipulation(Axis::A, isLocked); } \
  void Constrain##A##AxisRotation(bool isLocked) { ConstrainRotation(Axis::A, isLocked); }      \
  void Set##A##AxisMinLimit(float min) { SetMinLimit(Axis::A, min); }                           \
  void Set##A##AxisMaxLimit(float max) { SetMaxLimit(Axis::A, max); }
  AXIS_MEMBERS(X)
  AXIS_MEMBERS(Y)
  AXIS_MEMBERS(Z)
#undef AXIS_MEMBERS
  // clang-format on

  static constexpr std::array kAxes{Axis::X, Axis::Y, Axis::Z};
  static constexpr int Index(Axis axis) {
    return static_cast<int>(axis);
  }

  // No caller yet.
  void SetScalingAllowed(bool isAllowed) {
    canScale_ = isAllowed;
  }

 private:
  void DisallowOtherAxisLimits(Axis axis);

  engine::Ref<engine::SceneObject> parent_;
  engine::Pose original_, localOriginal_;
  RotationPivot pivotType_ = RotationPivot::Centre;
  std::array<bool, 3> manipulationLocks_{}, rotationLocks_{};
  std::array<Range, 3> rotationLimits_{};
  bool canScale_ = true;
  bool canSection_ = true;
};
ENUM_NAMES(TransformConstraints::RotationPivot, Pivot, Centre)

}  // namespace brindlow
