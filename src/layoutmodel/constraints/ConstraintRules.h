#pragma once

#include <array>

#include "layoutmodel/constraints/IConstrainable.h"

// Keeps poses within TransformConstraints. Angles are in degrees.
namespace brindlow::ConstraintRules {

using Axis = TransformConstraints::Axis;
using Range = TransformConstraints::Range;

// True if the axis is not locked, or if the object is exactly at the reference value.
bool ObjectObeysManipConstraint(const IConstrainable& object, Axis axis);
bool ObjectObeysRotateConstraint(const IConstrainable& object, Axis axis);
void EnsureObjectIsWithinConstraints(const IConstrainable& object);  // resets locked axes to the reference

// The angle held within a range whose ends lie in 0..360. One with min above max runs through 0.
float GetClampedValue(float value, float min, float max);

// The rotation held within a range for each axis. The ends may exceed 360, as those of GlobalRange do; a full
// circle leaves its axis free. The result is not normalised.
engine::Quat ClampRotation(engine::Quat q, const std::array<Range, 3>& ranges);
// Within the limits, and at the original angle on locked axes.
engine::Quat ClampRotation(engine::Quat q, const TransformConstraints& constraints);

// Within the limits, which count about the object's own axes, as they are shown to the author.
engine::Quat LimitedRotation(engine::Quat rotation, const TransformConstraints& constraints);

}  // namespace brindlow::ConstraintRules
