/*
 * Turns its owner in each update to look along the line from the main camera to itself, after a
 * subclass has had the chance to change that direction.
 */
#include "ui/space/FaceCamera.h"

#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"

using namespace engine;

namespace brindlow {

COMPONENT(FaceCamera)

void FaceCamera::OnStart() {
  if (const Camera* camera = Camera::Main()) camera_ = &camera->Owner();
}

void FaceCamera::OnUpdate() {
  // Looks for the camera again in each frame until there is one.
  if (!camera_) return FaceCamera::OnStart();
  lookDirection_ = Owner().Position() - camera_->Position();
  // Compares the squared length, so the owner keeps its rotation within about 0.32 m of the
  // camera. This also keeps a zero vector from being normalized.
  if (glm::dot(lookDirection_, lookDirection_) <= 0.1f) return;
  lookDirection_ = Normalized(lookDirection_);
  ModifyLookDirection();
  Owner().SetRotation(LookRotation(lookDirection_));
}

}  // namespace brindlow
