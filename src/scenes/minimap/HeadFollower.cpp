/*
 * Copies the main camera's position and rotation to its object on each update; without a camera
 * the object stays where it is.
 */
#include "scenes/minimap/HeadFollower.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/render/Camera.h"

namespace brindlow {

COMPONENT(HeadFollower)

void HeadFollower::OnUpdate() {
  if (const engine::Camera* head = engine::Camera::Main())
    Owner().SetPose(head->Owner().Position(), head->Owner().Rotation());
}

}  // namespace brindlow
