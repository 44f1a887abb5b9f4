/*
 * Moves its owner to the midpoint of two objects on each update and can turn it to the first.
 * SetPoints starts this, and Clear ends it with the last pose kept.
 */
#include "ui/space/OrientBetweenTwoPointsBehaviour.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"

using namespace engine;

namespace brindlow {

COMPONENT(OrientBetweenTwoPointsBehaviour, FIELD(pointA_), FIELD(pointB_), FIELD(rotationEnabled_))

void OrientBetweenTwoPointsBehaviour::OnWake() {
  Owner().World().KeepAcrossLoads(&Owner());
}

void OrientBetweenTwoPointsBehaviour::SetPoints(SceneObject* pointA, SceneObject* pointB, bool rotationEnabled) {
  pointA_ = pointA;
  pointB_ = pointB;
  rotationEnabled_ = rotationEnabled;
  // Takes the new place at once, without waiting for the next update.
  OnUpdate();
}

void OrientBetweenTwoPointsBehaviour::Clear() {
  pointA_ = pointB_ = nullptr;
}

void OrientBetweenTwoPointsBehaviour::OnUpdate() {
  if (!pointA_ || !pointB_) return;
  Owner().SetPosition((pointA_->Position() + pointB_->Position()) * 0.5f);
  if (rotationEnabled_) Owner().LookAt(pointA_->Position(), Owner().Up());
}

}  // namespace brindlow
