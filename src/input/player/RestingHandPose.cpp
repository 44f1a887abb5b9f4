#include "input/player/RestingHandPose.h"

#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "input/controllers/KelvaneControllerHandler.h"

namespace brindlow {

COMPONENT(RestingHandPose)

void RestingHandPose::OnLateUpdate() {
  constexpr float kAside = 0.24f, kBelowEyes = 0.75f;  // metres
  const engine::Camera* camera = engine::Camera::Main();
  const auto* hand = Owner().GetInParents<KelvaneControllerHandler>();
  if (!camera || !hand) return;
  const engine::SceneObject& head = camera->Owner();
  // Derived from the right axis, which stays level when the user looks straight up or down.
  const engine::Quat yaw = engine::LookRotation(glm::cross(head.Right(), engine::kUp));
  const float aside = hand->Handedness() == ControllerHandedness::Left ? -kAside : kAside;
  Owner().SetPose(head.Position() + yaw * engine::Vec3(aside, -kBelowEyes, 0),
                  yaw * engine::AngleAxis(80, engine::kRight));
}

}  // namespace brindlow
