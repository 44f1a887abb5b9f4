/*
 * Poses or scales an owner each frame from the main camera or from two given points.
 * BaseFaceCamera keeps the camera's object, works out a direction, lets a subclass alter it in
 * ModifyLookDirection and turns the owner along it. The scaling runs in the late update, while the
 * midpoint follows its points in the normal one.
 */
#include "ui/space/FacingBehaviours.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"

using namespace engine;

namespace brindlow {

FIELDS(BaseFaceCamera)
COMPONENT(FaceCamera, BASE(BaseFaceCamera))
COMPONENT(ScaleByDistanceToCamera, FIELD(scaleWhenNear_), FIELD(scaleWhenFar_), FIELD(nearDistance_),
          FIELD(farDistance_), FIELD(ignoreParentScale_))
COMPONENT(OrientBetweenTwoPointsBehaviour, FIELD(pointA_), FIELD(pointB_), FIELD(rotationEnabled_))

void BaseFaceCamera::OnStart() {
  if (const Camera* camera = Camera::Main()) camera_ = &camera->Owner();
}

void BaseFaceCamera::OnUpdate() {
  // Without a camera this update only looks for one, and turning begins with the next.
  if (!camera_) return BaseFaceCamera::OnStart();
  lookDirection_ = Owner().Position() - camera_->Position();
  // This is the squared length, so the rotation stays as it is within about 0.32 units of the
  // camera, and a zero vector is never normalized.
  if (glm::dot(lookDirection_, lookDirection_) <= 0.1f) return;
  lookDirection_ = Normalized(lookDirection_);
  ModifyLookDirection();
  Owner().SetRotation(LookRotation(lookDirection_));
}

void ScaleByDistanceToCamera::OnLateUpdate() {
  const Camera* camera = Camera::Main();
  if (!camera) return;
  const float distance = glm::distance(camera->Owner().Position(), Owner().Position());
  // With the defaults, a distance of 5.5 is halfway and gives 0.55.
  float scale = Lerp(scaleWhenNear_, scaleWhenFar_, InverseLerp(nearDistance_, farDistance_, distance));
  if (const SceneObject* parent = Owner().Parent(); parent && ignoreParentScale_) {
    const float parentScale = parent->WorldScale().x;
    if (parentScale != 0) scale /= parentScale;
  }
  Owner().SetLocalScale(Vec3(scale));
}

void OrientBetweenTwoPointsBehaviour::OnWake() {
  Owner().World().KeepAcrossLoads(&Owner());
}

void OrientBetweenTwoPointsBehaviour::SetPoints(SceneObject* pointA, SceneObject* pointB, bool rotationEnabled) {
  pointA_ = pointA;
  pointB_ = pointB;
  rotationEnabled_ = rotationEnabled;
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
