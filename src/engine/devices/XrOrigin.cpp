/*
 * Places the tracking space in the scene, using the origin that was enabled last. PlaceUser moves
 * that space so that the person stands at a given point, and remembers the place in tracking
 * coordinates. PlaceUserAgain returns there, FollowTracking keeps the place fixed in the scene
 * when the tracking origin moves, and LiftUser changes the height.
 */
#include "engine/devices/XrOrigin.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/devices/PoseFollower.h"
#include "engine/math/Math.h"

namespace engine {

COMPONENT(XrOrigin)

namespace {

std::vector<XrOrigin*> origins;

Pose PlaceOfOrigin() {
  if (origins.empty()) return {};
  const SceneObject& marked = origins.back()->Owner();
  return {marked.Position(), marked.Rotation()};
}

}  // namespace

void XrOrigin::OnEnable() {
  origins.push_back(this);
}
void XrOrigin::OnDisable() {
  std::erase(origins, this);
}

Pose XrOrigin::ToWorld(const Pose& tracked) {
  const Pose origin = PlaceOfOrigin();
  return {origin.position + origin.rotation * tracked.position, origin.rotation * tracked.rotation};
}
Vec3 XrOrigin::ToTracking(Vec3 point) {
  const Pose origin = PlaceOfOrigin();
  return glm::inverse(origin.rotation) * (point - origin.position);
}

void XrOrigin::PlaceUser(Vec3 feet, std::optional<Quat> facing) {
  const SceneObject* head = PoseFollower::ObjectOf(PoseFollower::Part::Head);
  if (origins.empty() || !head) return;
  XrOrigin& user = *origins.back();
  SceneObject& space = user.Owner();
  const Quat wanted = Normalized(facing.value_or(kNoRotation));
  const Vec3 up = wanted * kUp;
  // Upright first: the turn and the shift below are measured in the plane across the new up.
  space.SetRotation(FromTo(space.Up(), up) * space.Rotation());
  if (facing) {
    const float turn = SignedAngle(ProjectOnPlane(head->Forward(), up), wanted * kForward, up);
    space.RotateAround(space.Position(), up, turn);
    user.placed_.rotation = glm::inverse(space.Rotation()) * wanted;
  }
  // Done after the turns, since they swing the head around the origin. Only the offset along the
  // floor is taken out: a head 0.3 m to the right moves the space 0.3 m left, and the origin stays
  // level with the feet.
  space.SetPosition(feet - ProjectOnPlane(head->Position() - space.Position(), up));
  user.placed_.position = ToTracking(feet);
  user.floor_ = feet.y;
}

void XrOrigin::PlaceUserAgain() {
  if (origins.empty()) return;
  XrOrigin& user = *origins.back();
  const Pose place = ToWorld(user.placed_);
  const float floor = user.floor_;
  PlaceUser(place.position, place.rotation);
  // PlaceUser took the floor from the place's present height, which includes any lift. The former
  // floor is put back so that LiftUser can still come down to it.
  user.floor_ = floor;
}

void XrOrigin::FollowTracking(const Pose& moved) {
  if (origins.empty()) return;
  XrOrigin& user = *origins.back();
  const Quat turn = AngleAxis(ToAngles(moved.rotation).y, kUp);  // it stays upright
  const Pose space = ToWorld({moved.position, turn});
  user.Owner().SetPose(space.position, space.rotation);
  // Expressed from the new origin, so its place in the scene stays the same: without a turn, a
  // point at x = 3 is at x = 2 after the origin moves by 1.
  user.placed_ = {glm::inverse(turn) * (user.placed_.position - moved.position),
                  glm::inverse(turn) * user.placed_.rotation};
}

float XrOrigin::LiftUser(float metres) {
  if (origins.empty() || metres == 0) return 0;
  SceneObject& space = origins.back()->Owner();
  const float height = space.Position().y;
  // A descent stops at the floor: from 0.5 m above it, -2 becomes -0.5. At or below the floor the
  // limit is 0, so only rising is possible.
  const float way = std::max(metres, std::min(origins.back()->floor_ - height, 0.0f));
  space.SetPosition(space.Position() + kUp * way);
  return way;
}

}  // namespace engine
