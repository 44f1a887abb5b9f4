/*
 * In each late update, turns its owner to look away from the main camera, along the line from the
 * camera to itself or to another object.
 */
#include "ui/space/CameraFacingBillboard.h"

#include "engine/data/Fields.h"
#include "engine/render/Camera.h"

namespace brindlow {

COMPONENT(CameraFacingBillboard, FIELD(useAlternateTransform_), FIELD(alternateTransform_))

void CameraFacingBillboard::OnLateUpdate() {
  const engine::Camera* camera = engine::Camera::Main();
  if (!camera) return;
  const bool isElsewhere = useAlternateTransform_ && alternateTransform_;
  const engine::SceneObject& seenFrom = isElsewhere ? *alternateTransform_ : Owner();
  // The point looked at lies beyond the owner, as far as seenFrom is from the camera.
  Owner().LookAt(Owner().Position() + seenFrom.Position() - camera->Owner().Position());
}

}  // namespace brindlow
