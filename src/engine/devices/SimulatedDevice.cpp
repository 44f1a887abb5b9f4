#include "engine/devices/SimulatedDevice.h"

#include "engine/math/Math.h"

namespace engine {
namespace {

constexpr float kEyeHeight = 1.65f;
constexpr size_t kMostPulses = 1000;  // when nobody takes them

// Where a hand rests, seen from a head that looks the way the body faces.
Vec3 RestingPlace(Hand hand) {
  return {hand == Hand::Left ? -0.22f : 0.22f, -0.35f, 0.35f};
}

// The way the body faces below a head: its turn about the upright axis alone.
Quat Facing(Quat head) {
  const Vec3 forward = head * kForward;
  if (std::abs(forward.y) > 0.999f) return LookRotation(head * kUp * (forward.y > 0 ? -1.0f : 1.0f) * Vec3(1, 0, 1));
  return LookRotation(forward * Vec3(1, 0, 1));
}

TrackedPose Known(const Pose& pose) {
  return {pose, true, true};
}

}  // namespace

SimulatedDevice::SimulatedDevice() {
  presence_ = Presence::Focused;
  head_ = Known({{0, kEyeHeight, 0}, kNoRotation});
  for (Hand hand : kHands) {
    SetTracked(hand, true);
    SetHand(hand, {head_.pose.position + RestingPlace(hand), kNoRotation});
  }
}

void SimulatedDevice::SetHead(const Pose& pose) {
  const Pose old = head_.pose;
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
  EditController(hand) = {.isTracked = isTracked};
  SetHand(hand, pose);
}

void SimulatedDevice::Vibrate(Hand hand, float amplitude, float seconds, float frequency) {
  if (pulses_.size() < kMostPulses) pulses_.push_back({hand, amplitude, seconds, frequency});
}

}  // namespace engine
