/*
 * Copies the tracked poses of head and hands to scene objects. Enabled followers stand in one
 * list, in the order of their enabling; MoveAll goes through it and writes local poses, and
 * ObjectOf searches it for the object that follows a given part.
 */
#include "engine/devices/PoseFollower.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/devices/XrDevice.h"

namespace engine {
namespace {

std::vector<PoseFollower*> followers;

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

void PoseFollower::OnEnable() {
  followers.push_back(this);
}
void PoseFollower::OnDisable() {
  std::erase(followers, this);
}

void PoseFollower::MoveAll(const XrDevice& device) {
  for (PoseFollower* follower : followers) {
    const TrackedPose& tracked = PoseOf(device, follower->part_);
    // Position and rotation are judged apart: when only the rotation is valid, the object turns
    // and keeps its last position.
    if (tracked.hasPosition) follower->Owner().SetLocalPosition(tracked.pose.position);
    if (tracked.hasRotation) follower->Owner().SetLocalRotation(tracked.pose.rotation);
  }
}

const SceneObject* PoseFollower::ObjectOf(Part part) {
  // Searched from the back, so of two followers of the same part the one enabled later is found.
  const auto last = std::ranges::find(followers.rbegin(), followers.rend(), part, &PoseFollower::part_);
  return last == followers.rend() ? nullptr : &(*last)->Owner();
}

}  // namespace engine
