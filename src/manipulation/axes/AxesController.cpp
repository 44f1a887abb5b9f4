/*
 * Drags a target by means of the gizmo. ShowOnTransform places the gizmo and stores how the target
 * is turned relative to it; Manipulate then starts a routine that applies the pointer's movement
 * in each frame to the gizmo first and to the target after it. Showing or grabbing again stops a
 * running drag, and the routine also ends when the ray or the target is gone.
 */
#include "manipulation/axes/AxesController.h"

#include "engine/data/Fields.h"
#include "engine/devices/Keyboard.h"
#include "manipulation/Pointer.h"
#include "manipulation/PointerDrag.h"

namespace brindlow {

using engine::Vec3;

COMPONENT(AxesController, FIELD(axesTransform_).Required(), FIELD(testObject_))

void AxesController::OnUpdate() {
  if (!testObject_) return;
  if (engine::Keyboard::Get().WentDown("Space")) ShowOnTransform(*testObject_, true);
  if (engine::Keyboard::Get().WentDown("B")) ShowOnTransform(*testObject_, false);
}

void AxesController::ShowOnTransform(engine::SceneObject& transform, bool local) {
  Release();
  targetTransform_ = &transform;
  axesTransform_->SetPose(transform.Position(), local ? transform.Rotation() : engine::kNoRotation);
  axesTransform_->SetActive(true);
  // The gizmo's rotation times this gives the target's in both modes, so the target doesn't jump
  // when a turn begins.
  rotationOffset_ = local ? engine::kNoRotation : transform.Rotation();
}

void AxesController::Manipulate(AxisType axis) {
  Release();
  if (Pointer::Ray()) grab_ = StartRoutine(Follow(axis));
}

engine::Routine AxesController::Follow(AxisType type) {
  const engine::Ref<GazeRayHandler> ray = Pointer::Ray();
  const float distance = ray->Distance();
  // The remainder pairs each ring with the arrow of its axis: RotateY is 4, which gives column 1,
  // the gizmo's y axis.
  const Vec3 axis = glm::mat3_cast(axesTransform_->Rotation())[static_cast<int>(type) % 3];
  for (Vec3 from = ray->Origin() + ray->GazeDirection() * distance; ray && targetTransform_;) {
    const Vec3 to = ray->Origin() + ray->GazeDirection() * distance, centre = axesTransform_->Position();
    if (type < AxisType::RotateX) {
      axesTransform_->SetPosition(centre + axis * glm::dot(to - from, axis));
      targetTransform_->SetPosition(axesTransform_->Position());
    } else {
      axesTransform_->SetRotation(engine::Normalized(TurnOfDrag(from, to, centre, axis) * axesTransform_->Rotation()));
      targetTransform_->SetRotation(axesTransform_->Rotation() * rotationOffset_);
    }
    from = to;
    co_await engine::NextFrame();
  }
}

}  // namespace brindlow
