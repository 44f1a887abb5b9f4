/*
 * Moves its object from the hand's aim pose to the grip pose each time the devices report
 * movement. If a HoldPoint lies below, the object is placed so that this mark falls into the palm.
 * The pose helpers do the arithmetic, with all results relative to the aim.
 */
#include "input/controllers/GripFollower.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/devices/Devices.h"
#include "input/controllers/KelvaneControllerHandler.h"

namespace brindlow {

using engine::Pose;

COMPONENT(GripFollower, FIELD(controllerHandler_).Required())
COMPONENT(HoldPoint)

namespace {

// Expresses a pose given inside outer in the space that outer is in: unrotated, (1, 0, 0) and (0,
// 0, 2) give (1, 0, 2).
Pose Within(const Pose& outer, const Pose& inner) {
  return {outer.position + outer.rotation * inner.position, outer.rotation * inner.rotation};
}

Pose Inverse(const Pose& pose) {
  const engine::Quat back = glm::inverse(pose.rotation);
  return {back * -pose.position, back};
}

// The left hand's shapes are the right hand's, mirrored.
Pose Mirrored(const Pose& pose) {
  const engine::Quat& q = pose.rotation;
  // Mirrors across the plane x = 0: a turn about x stays, while turns about y and z change
  // direction.
  return {pose.position * engine::Vec3(-1, 1, 1), {q.w, q.x, -q.y, -q.z}};
}

}  // namespace

void GripFollower::OnEnable() {
  if (engine::Devices::Exists()) engine::Devices::Get().Moved.Add(this, &GripFollower::Follow);
}

void GripFollower::OnDisable() {
  if (engine::Devices::Exists()) engine::Devices::Get().Moved.RemoveAll(this);
}

engine::Vec3 GripFollower::Palm(engine::Hand hand) {
  const engine::ControllerState& state = engine::Devices::Get().Current().Controller(hand);
  return Within(Inverse(state.aim.pose), state.grip.pose).position;
}

void GripFollower::Follow() {
  const ControllerHandedness handedness = controllerHandler_->Handedness();
  const engine::ControllerState& state = engine::Devices::Get().Current().Controller(HandOf(handedness));
  // An untracked hand keeps its last place.
  if (!state.isTracked) return;
  // A tool that hides what held it stays where that was.
  if (!holdPoint_ || !holdPoint_->IsActiveAndEnabled())
    if (HoldPoint* found = Owner().GetBelow<HoldPoint>()) holdPoint_ = found;

  const Pose& aim = state.aim.pose;
  const Pose& grip = state.grip.pose;
  Pose place;
  // With equal poses there is no offset to apply, so the default pose is used.
  if (holdPoint_ && (aim.position != grip.position || aim.rotation != grip.rotation)) {
    const engine::SceneObject& marked = holdPoint_->Owner();
    const Pose held{marked.LocalPosition(), marked.LocalRotation()};
    // Undoing the mark's own pose puts the mark on the grip. Unrotated, with the grip at z -0.05
    // from the aim and the mark at z -0.1, the object goes to z 0.05.
    place =
        Within(Within(Inverse(aim), grip), Inverse(handedness == ControllerHandedness::Left ? Mirrored(held) : held));
  }
  Owner().SetLocalPose(place.position, place.rotation);
}

}  // namespace brindlow
