#include "engine/devices/PoseFollower.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/devices/XrDevice.h"

namespace engine {
namespace {

std::vector<PoseFollower*> followers;
std::vector<XrOrigin*> origins;

Pose PlaceOfOrigin() {
  if (origins.empty()) return {};
  const SceneObject& marked = origins.back()->Owner();
  return {marked.Position(), marked.Rotation()};
}

const TrackedPose& PoseOf(const XrDevice& device, PoseFollower::Part part) {
  switch (part) {
    case PoseFollower::Part::LeftHand:
      return device.Controller(Hand::Left).grip;
    case PoseFollower::Part::RightHand:
      return device.Controller(Hand::Right).grip;
    case PoseFollower::Part::LeftPointer:
      return device.Controller(Hand::Left).aim;
    case PoseFollower::Part::RightPointer:
      return device.Controller(Hand::Right).aim;
    default:
      return device.Head();
  }
}

}  // namespace

COMPONENT(PoseFollower, FIELD(part_))
COMPONENT(XrOrigin)

void PoseFollower::OnEnable() {
  followers.push_back(this);
}
void PoseFollower::OnDisable() {
  std::erase(followers, this);
}

void PoseFollower::MoveAll(const XrDevice& device) {
  for (PoseFollower* follower : followers) {
    const TrackedPose& tracked = PoseOf(device, follower->part_);
    if (tracked.hasPosition) follower->Owner().SetLocalPosition(tracked.pose.position);
    if (tracked.hasRotation) follower->Owner().SetLocalRotation(tracked.pose.rotation);
  }
}

Pose XrOrigin::ToWorld(const Pose& tracked) {
  const Pose origin = PlaceOfOrigin();
  return {origin.position + origin.rotation * tracked.position, origin.rotation * tracked.rotation};
}
Vec3 XrOrigin::ToTracking(Vec3 point) {
  const Pose origin = PlaceOfOrigin();
  return glm::inverse(origin.rotation) * (point - origin.position);
}

void XrOrigin::OnEnable() {
  origins.push_back(this);
}
void XrOrigin::OnDisable() {
  std::erase(origins, this);
}

}  // namespace engine
