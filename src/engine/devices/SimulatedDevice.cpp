/*
 * Simulates a headset whose poses, buttons and presence are set by calls instead of hardware.
 * Moving the head carries the hands along with the body's yaw, and every pose goes through
 * SetHand, which keeps grip and aim equal. A made-up room supplies the planes, and vibrations are
 * stored until they are taken.
 */
#include "engine/devices/SimulatedDevice.h"

#include "engine/math/Math.h"

namespace engine {
namespace {

constexpr size_t kMostPulses = 1000;  // if they are never taken

// Where a hand rests, seen from a head that looks the way the body faces.
Vec3 RestingPlace(Hand hand) {
  return {hand == Hand::Left ? -0.22f : 0.22f, -0.35f, 0.35f};
}

// The direction of the body below a head: only the head's yaw.
Quat Facing(Quat head) {
  const Vec3 forward = head * kForward;
  // Looking almost straight up or down leaves no usable horizontal direction, so the top of the
  // head gives it. Looking down it points ahead; looking up it points behind, hence the minus.
  if (std::abs(forward.y) > 0.999f) return LookRotation(head * kUp * (forward.y > 0 ? -1.0f : 1.0f) * Vec3(1, 0, 1));
  return LookRotation(forward * Vec3(1, 0, 1));
}

TrackedPose Known(const Pose& pose) {
  return {pose, true, true};
}

// Six by six metres around the origin, with a table.
std::vector<RoomPlane> Office() {
  using enum PlaneClassification;
  constexpr float kWidth = 6, kHeight = 2.8f;
  const Quat facingUp = FromAngles({90, 0, 0}), facingDown = FromAngles({-90, 0, 0});
  std::vector<RoomPlane> planes{{1, {0, 0, 0}, facingUp, {kWidth, kWidth}, FlagOf(Floor)},
                                {2, {0, kHeight, 0}, facingDown, {kWidth, kWidth}, FlagOf(Ceiling)},
                                {3, {-1.2f, 0.74f, 2.4f}, facingUp, {1.6f, 0.8f}, FlagOf(Table)}};
  for (float degrees : {0.0f, 90.0f, 180.0f, 270.0f}) {
    const Quat turn = AngleAxis(degrees, kUp);
    // The ids go on from the three planes above, 4 to 7. Unturned, the wall's centre is at (0,
    // 1.4, 3) and its -z side faces the room.
    planes.push_back(
        {planes.size() + 1, turn * Vec3(0, kHeight / 2, kWidth / 2), turn, {kWidth, kHeight}, FlagOf(Wall)});
  }
  return planes;
}

}  // namespace

SimulatedDevice::SimulatedDevice() : room_(Office()) {
  presence_ = Presence::Focused;
  head_ = Known({{0, kEyeHeight, 0}, kNoRotation});
  for (Hand hand : kHands) {
    // Comes before SetHand, which copies isTracked into the validity of the poses.
    SetTracked(hand, true);
    SetHand(hand, {head_.pose.position + RestingPlace(hand), kNoRotation});
  }
}

Pose SimulatedDevice::RestingPose(const Pose& head, Hand hand) {
  const Quat facing = Facing(head.rotation);
  return {head.position + facing * RestingPlace(hand), facing};
}

Pose SimulatedDevice::RaisedPose(const Pose& head, Hand hand) {
  const Vec3 place{hand == Hand::Left ? -0.14f : 0.14f, -0.14f, 0.5f};
  // Uses the head's full rotation, so a raised hand stays in view when the head tilts; a resting
  // hand follows the yaw alone.
  return {head.position + head.rotation * place, head.rotation * FromAngles({-30, 0, 0})};
}

void SimulatedDevice::SetHead(const Pose& pose) {
  const Pose old = head_.pose;
  // Nodding gives no turn, so the hands then only follow the head's change of position.
  const Quat turn = Facing(pose.rotation) * glm::inverse(Facing(old.rotation));
  head_ = Known(pose);
  for (Hand hand : kHands) {
    const Pose held = Controller(hand).grip.pose;
    SetHand(hand, {pose.position + turn * (held.position - old.position), turn * held.rotation});
  }
}

void SimulatedDevice::SetHand(Hand hand, const Pose& pose) {
  ControllerState& state = EditController(hand);
  state.grip = state.aim = {pose, state.isTracked, state.isTracked};
}

void SimulatedDevice::SetTracked(Hand hand, bool isTracked) {
  Pose pose = Controller(hand).grip.pose;
  // Replaces the whole state, so buttons, trigger and stick return to their defaults. The pose was
  // copied beforehand and is put back with the new validity.
  EditController(hand) = {.isTracked = isTracked};
  SetHand(hand, pose);
}

std::span<const RoomPlane> SimulatedDevice::Planes() const {
  return detectsPlanes_ ? std::span(room_) : std::span<const RoomPlane>();
}

void SimulatedDevice::Vibrate(Hand hand, float amplitude, float seconds, float frequency) {
  // Once the list is full, further pulses are dropped and the earlier ones kept.
  if (pulses_.size() < kMostPulses) pulses_.push_back({hand, amplitude, seconds, frequency});
}

}  // namespace engine
