/*
 * Each late update places the object on the line from its parent to the main camera, then turns
 * it. Parent and camera are looked up once in OnStart; without a camera nothing moves.
 */
#include "input/LookAtCamera.h"

#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "input/pointer/GazeManager.h"
#include "input/pointer/GazeRayHandler.h"

namespace brindlow {

using engine::Vec3;

COMPONENT(LookAtCamera, FIELD(offsetDistance_), FIELD(flipChildren_))

namespace {
constexpr float kDistanceOnPanels = 0.03f;
}  // namespace

void LookAtCamera::OnStart() {
  parent_ = Owner().Parent();
  if (const engine::Camera* camera = engine::Camera::Main()) camera_ = &camera->Owner();
}

void LookAtCamera::OnLateUpdate() {
  if (!camera_) return;
  const Vec3 eye = camera_->Position();
  if (offsetDistance_ != 0 && parent_)
    Owner().SetPosition(engine::MoveTowards(parent_->Position(), eye, OffsetDistance()));
  const Vec3 place = Owner().Position();
  // Flipped, it looks at the eye's mirror image: with place at z 1 and eye at z 3, the target is z
  // -1.
  Owner().LookAt(flipChildren_ ? 2.0f * place - eye : eye);
}

float LookAtCamera::OffsetDistance() const {
  const GazeManager* rays = GazeManager::Instance;
  return rays && rays->PointerRay()->IsOnUI() ? kDistanceOnPanels : offsetDistance_;
}

}  // namespace brindlow
