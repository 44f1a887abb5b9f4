/*
 * Turns the movement of a grab point into poses of the box's root or of a section plane. MoveTo
 * waits until the point has really moved, then hands the previous and the current point to the
 * Drag of that kind of grab. Turns and section planes add up these steps, while a move along an
 * axis is measured from the initial point, so that rounding can't swallow slow drags.
 */
#include "manipulation/box/BoxGrab.h"

#include "layoutmodel/constraints/ConstraintRules.h"
#include "manipulation/PointerDrag.h"
#include "manipulation/SnapToIncrement.h"

namespace brindlow {

using engine::Quat;
using engine::Vec3;
using Axis = TransformConstraints::Axis;

void GrabbedBox::TurnAboutCentre(Quat turn) const {
  const Vec3 centre = Centre();
  root->SetPose(centre + turn * (root->Position() - centre), engine::Normalized(turn * root->Rotation()));
}

Quat GrabbedBox::Constrained(Quat rotation) const {
  if (!constraints) return rotation;
  for (const Axis axis : TransformConstraints::kAxes) {
    if (!constraints->LockRotationIn(axis)) continue;
    Vec3 angles = engine::ToAngles(rotation);
    const int index = TransformConstraints::Index(axis);
    angles[index] = constraints->OriginalRotationEuler()[index];
    rotation = engine::FromAngles(angles);
  }
  return engine::Normalized(ConstraintRules::LimitedRotation(rotation, *constraints));
}

bool GrabbedBox::Allows(Quat turn) const {
  const Quat rotation = engine::Normalized(turn * root->Rotation());
  return engine::AngleBetween(rotation, Constrained(rotation)) == 0;
}

void BoxGrab::MoveTo(Vec3 grabPoint) {
  // The stored point stays at the initial one until the start, so the first Drag covers the whole
  // way.
  if (moveStart_.HasBegun(grabPoint - initialGrabPoint_)) Drag(std::exchange(grabPoint_, grabPoint), grabPoint);
}

void FreeRotateGrab::Drag(Vec3 from, Vec3 to) {
  if (from != to) box_.TurnAboutCentre(TurnOfDrag(from, to, box_.Centre()));
}

void AxisRotateGrab::Drag(Vec3 from, Vec3 to) {
  if (from == to) return;
  const Quat turn = TurnOfDrag(from, to, box_.Centre(), axis_);
  if (box_.constraints && box_.constraints->HasRConstraint())
    box_.root->SetRotation(box_.Constrained(turn * box_.root->Rotation()));
  else
    box_.TurnAboutCentre(turn);
}

void AxisMoveGrab::Drag(Vec3, Vec3 to) {
  // With an increment of 0.1, a pull of 0.27 along the axis puts the root 0.3 from its start.
  box_.root->SetPosition(start_ + axis_ * SnapToIncrement(glm::dot(to - initialGrabPoint_, axis_), box_.increment));
}

void SectionGrab::Drag(Vec3 from, Vec3 to) {
  const Vec3 centre = box_.Centre(), normal = engine::Normalized(toFace_);
  const float reach = glm::length(toFace_);
  // Only the part along the normal counts; a handle 0.5 from the centre keeps the plane between
  // -0.5 and 0.5.
  const float along = glm::dot(plane_->Position() + (to - from) - centre, normal);
  plane_->SetPosition(centre + normal * glm::clamp(along, -reach, reach));
}

}  // namespace brindlow
