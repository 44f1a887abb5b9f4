/*
 * Passes the local user's head, controller and pointer poses to the server through that user's
 * network object. Every Send handles all three. Head and pointer are compared with the values last
 * sent, which are kept here between calls, so a user at rest costs only the controllers' message.
 */
#include "collaboration/sessions/client/PoseSender.h"

#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "input/controllers/KelvaneControllerManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "protocol/UserNetworkBehaviour.h"

namespace brindlow {

using engine::Vec3;

namespace {

// Position and angles. One that isn't tracked lies below the floor.
std::pair<Vec3, Vec3> ControllerPose(ControllerHandedness hand) {
  const KelvaneControllerManager* controllers = KelvaneControllerManager::Instance;
  if (!controllers || !controllers->ControllerTracked(hand)) return {{0, -1, 0}, Vec3(0)};
  const engine::SceneObject& controller = *controllers->ControllerTransform(hand);
  return {controller.Position(), controller.Angles()};
}

void SendControllers(UserNetworkBehaviour& user) {
  const auto [rightPosition, rightAngles] = ControllerPose(ControllerHandedness::Right);
  const auto [leftPosition, leftAngles] = ControllerPose(ControllerHandedness::Left);
  user.SetClientControllerTransformServerRpc(rightPosition, rightAngles, leftPosition, leftAngles);
}

}  // namespace

// Both sides are measured against the last pose sent, not the last one seen, so a slow drift adds
// up: in steps of 0.004 the third, at 0.012, goes out. Angles are compared as plain numbers, so a
// turn past 360 degrees counts as a large change.
bool PoseSender::SentPose::IsNear(const SentPose& other) const {
  constexpr float kThreshold = 0.01f;  // metres, and degrees
  return glm::distance(position, other.position) <= kThreshold && glm::distance(angles, other.angles) <= kThreshold;
}

void PoseSender::Send(UserNetworkBehaviour& user, bool isTransmittingPointer) {
  SendHead(user);
  SendControllers(user);
  if (isTransmittingPointer)
    SendPointer(user);
  else
    EndPointer(user);
}

void PoseSender::SendHead(UserNetworkBehaviour& user) {
  const engine::Camera* camera = engine::Camera::Main();
  if (!camera) return;
  engine::SceneObject& object = user.Owner();
  // The user's object is moved first because its local pose is what is sent, which depends on its
  // parent.
  object.SetPose(camera->Owner().Position(), camera->Owner().Rotation());
  const SentPose head{object.LocalPosition(), object.LocalAngles()};
  if (head.IsNear(head_)) return;
  head_ = head;
  user.SetClientTransformServerRpc(head.position, head.angles);
}

void PoseSender::SendPointer(UserNetworkBehaviour& user) {
  const GazeRayHandler* ray = GazeManager::Instance ? GazeManager::Instance->PointerRay() : nullptr;
  if (!ray) return;
  const SentPose pointer{ray->Origin(), ray->GazeOrientation()};
  // The length has no threshold: if it changes at all, the pointer is sent, even from a ray that
  // is still.
  if (ray->Distance() == pointerLength_ && pointer.IsNear(pointer_)) return;
  pointer_ = pointer;
  pointerLength_ = ray->Distance();
  user.SetClientPointerServerRpc(true, pointer.position, pointer.angles, pointerLength_);
}

void PoseSender::EndPointer(UserNetworkBehaviour& user) {
  const Vec3 zero(0);
  // Zeros stand for a pointer that is off, so its end is sent once, and nothing is sent for a user
  // who hasn't pointed yet.
  if (pointerLength_ == 0 && engine::AreEqual(pointer_.position, zero) && engine::AreEqual(pointer_.angles, zero))
    return;
  pointer_ = {};
  pointerLength_ = 0;
  user.SetClientPointerServerRpc(false, zero, zero, 0.0f);
}

}  // namespace brindlow
