/*
 * Measures on each update how far the main camera is from a centre point, and switches the listed
 * objects, the eye beams and the collider together when the answer changes.
 */
#include "experiences/snapshots/figure/HideWhenNearBehaviour.h"

#include "engine/data/Fields.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "experiences/snapshots/figure/AvatarEyeBeamBehaviour.h"

namespace brindlow {

COMPONENT(HideWhenNearBehaviour, FIELD(objectsToHide_), FIELD(eyeBeams_), FIELD(centrePoint_).Required(),
          FIELD(offset_))

void HideWhenNearBehaviour::OnUpdate() {
  const engine::Camera* camera = engine::Camera::Main();
  if (!camera || !centrePoint_) return;
  // The limit follows this object's x scale: an offset of 0.4 at scale 2 hides within 0.8.
  const bool isNear =
      glm::distance(centrePoint_->Position(), camera->Owner().Position()) <= offset_ * Owner().WorldScale().x;
  // Acts on a change alone, so the beams aren't started again on every update.
  if (isNear != isHidden_) SetHidden(isNear);
}

void HideWhenNearBehaviour::SetHidden(bool isHidden) {
  isHidden_ = isHidden;
  for (engine::SceneObject* object : objectsToHide_)
    if (object) object->SetActive(!isHidden);
  if (eyeBeams_) isHidden ? eyeBeams_->StopBeams() : eyeBeams_->StartBeams();
  if (auto* collider = Owner().Get<engine::Collider>()) collider->SetEnabled(!isHidden);
}

}  // namespace brindlow
