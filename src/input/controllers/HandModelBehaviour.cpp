/*
 * Turns trigger and grip events into a pose for HandAnimator. Both button states are remembered,
 * so each event decides the pose from the two together. HandDisplayHandler links the events.
 */
#include "input/controllers/HandModelBehaviour.h"

#include "engine/data/Fields.h"
#include "input/controllers/HandAnimator.h"
#include "input/player/DeviceManager.h"
#include "web/PreferenceManager.h"

namespace brindlow {

COMPONENT(HandModelBehaviour, FIELD(handAnimator_).Required())

void HandModelBehaviour::OnEnable() {
  // Brings the animator in line with the remembered buttons.
  SetHandPoseState(DetermineHandPoseState());
}

void HandModelBehaviour::TriggerStateChanged(bool isDown) {
  triggerDown_ = isDown;
  SetHandPoseState(DetermineHandPoseState());
}
void HandModelBehaviour::GripStateChanged(bool isDown) {
  gripDown_ = isDown;
  SetHandPoseState(DetermineHandPoseState());
}

HandModelBehaviour::HandPoseState HandModelBehaviour::DetermineHandPoseState() const {
  // Either button closes the hand: releasing the trigger while the grip is held keeps Grab.
  return gripDown_ || triggerDown_ ? HandPoseState::Grab : HandPoseState::Open;
}

void HandModelBehaviour::SetHandPoseState(HandPoseState state) {
  currentHandPoseState_ = state;
  // Order doesn't matter, since switching a pose off clears just that pose; Unknown switches off
  // all three.
  handAnimator_->SetBool("Open", state == HandPoseState::Open);
  handAnimator_->SetBool("Point", state == HandPoseState::Point);
  handAnimator_->SetBool("Grab", state == HandPoseState::Grab);
}

void HandModelBehaviour::SetAnimationState(int state) {
  const DeviceManager* devices = DeviceManager::Instance;
  if (!PreferenceManager::Instance().IsLayoutHandEnabled() ||
      (devices && devices->CurrentDevicePlatform() == DevicePlatform::Oculus))
    return;
  // This order follows the parameter's numbers, not HandPoseState, where 0 is Unknown.
  constexpr std::string_view kPoses[] = {"Point", "Open", "Grab"};
  if (state < 0 || state >= static_cast<int>(std::size(kPoses))) return;
  for (std::string_view pose : kPoses) handAnimator_->SetBool(pose, pose == kPoses[state]);
}

}  // namespace brindlow
