#pragma once

#include "layoutmodel/constraints/IConstrainable.h"
#include "manipulation/constraints/RotationalLimitVisualiser.h"

namespace brindlow {

// Changes an object's constraints for the constraints panel. It also updates the manipulation box, and moves the object
// back to the reference on locked axes. The rules themselves are in ConstraintRules.
class TransformConstraintHandler : public engine::Component {
  RECORD(TransformConstraintHandler);

 public:
  using Requires = engine::Companions<RotationalLimitVisualiser>;
  using Axis = TransformConstraints::Axis;
  using PivotType = TransformConstraints::RotationPivot;

  void ConstrainManipulation(IConstrainable& object, Axis axis, bool isOn);
  void ConstrainRotation(IConstrainable& object, Axis axis, bool isOn);  // also takes the axis's limits away
  void SetRotationMin(IConstrainable& object, Axis axis, float degrees, bool visualise);
  void SetRotationMax(IConstrainable& object, Axis axis, float degrees, bool visualise);
  void SetRotationPivot(IConstrainable& object, PivotType pivotType);
  std::string SwapPivot(IConstrainable& object);  // gives the new one's name

  void VisualiseLimits(const IConstrainable& object, Axis axis);
  void ClearVisuals();
};

}  // namespace brindlow
