/*
 * Applies each change to the object's constraints first, then tells the manipulation box, so the
 * box reads the new values. Lock and limit changes go on to bring the object itself within the
 * constraints, while a pivot change stops at the box. The ghosts and the arc are left to the
 * RotationalLimitVisualiser on the same owner.
 */
#include "manipulation/constraints/TransformConstraintHandler.h"

#include "engine/data/Fields.h"
#include "layoutmodel/constraints/ConstraintRules.h"
#include "manipulation/box/ManipulationManager.h"

namespace brindlow {

COMPONENT(TransformConstraintHandler)

namespace {

void NotifyBox(const IConstrainable& object) {
  // Constraints can also be changed while no manipulation box manager exists.
  if (ManipulationManager::Instance)
    ManipulationManager::Instance->ManipulationHandler()->OnConstraintChange(object.Constraints());
}

void Enforce(const IConstrainable& object) {
  NotifyBox(object);
  ConstraintRules::EnsureObjectIsWithinConstraints(object);
}

}  // namespace

void TransformConstraintHandler::ConstrainManipulation(IConstrainable& object, Axis axis, bool isOn) {
  object.Constraints()->ConstrainManipulation(axis, isOn);
  Enforce(object);
}

void TransformConstraintHandler::ConstrainRotation(IConstrainable& object, Axis axis, bool isOn) {
  object.Constraints()->ConstrainRotation(axis, isOn);
  Enforce(object);
}

void TransformConstraintHandler::SetRotationMin(IConstrainable& object, Axis axis, float degrees, bool visualise) {
  object.Constraints()->SetMinLimit(axis, degrees);
  Enforce(object);
  // Comes after Enforce, because the ghosts and the arc are drawn at the position that the object
  // has by then.
  if (visualise) VisualiseLimits(object, axis);
}

void TransformConstraintHandler::SetRotationMax(IConstrainable& object, Axis axis, float degrees, bool visualise) {
  object.Constraints()->SetMaxLimit(axis, degrees);
  Enforce(object);
  if (visualise) VisualiseLimits(object, axis);
}

void TransformConstraintHandler::SetRotationPivot(IConstrainable& object, PivotType pivotType) {
  object.Constraints()->SetPivotType(pivotType);
  NotifyBox(object);
}

std::string TransformConstraintHandler::SwapPivot(IConstrainable& object) {
  // Centre becomes Pivot, and anything else becomes Centre.
  const PivotType other = object.Constraints()->PivotType() == PivotType::Centre ? PivotType::Pivot : PivotType::Centre;
  SetRotationPivot(object, other);
  return std::string(engine::EnumText(other));
}

void TransformConstraintHandler::VisualiseLimits(const IConstrainable& object, Axis axis) {
  Owner().Get<RotationalLimitVisualiser>()->VisualiseLimits(*object.Transform(), *object.Constraints(), axis);
}

void TransformConstraintHandler::ClearVisuals() {
  Owner().Get<RotationalLimitVisualiser>()->ClearVisuals();
}

}  // namespace brindlow
