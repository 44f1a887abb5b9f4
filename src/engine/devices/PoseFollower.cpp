#include "engine/devices/PoseFollower.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/devices/XrDevice.h"

namespace engine {
namespace {

std::vector<PoseFollower*> followers;
std::vector<XrOrigin*> origins;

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

XrOrigin* XrOrigin::Current() {
  return origins.empty() ? nullptr : origins.back();
}
void XrOrigin::OnEnable() {
  origins.push_back(this);
}
void XrOrigin::OnDisable() {
  std::erase(origins, this);
}

}  // namespace engine
