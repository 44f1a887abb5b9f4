/*
 * Keeps one laser pointer alike for everybody in a session. Its look travels as a shared state
 * that the owner writes and the others apply. Its pose is taken from a controller's ray by the
 * hosting owner, sent at a limited rate, and reaches the others through SetTransform, which only
 * stores a target. OnUpdate chooses in each frame between sending and easing towards that target.
 */
#include "collaboration/sessions/pointers/PointerBehaviour.h"

#include "collaboration/sessions/client/ArePlausible.h"
#include "collaboration/sessions/client/NetworkClientMain.h"
#include "collaboration/sessions/pointers/StretchLaser.h"
#include "engine/data/Fields.h"
#include "input/pointer/GazeRayHandler.h"
#include "layout/editing/LayoutBehaviour.h"
#include "shell/ApplicationManager.h"
#include "web/PreferenceManager.h"

namespace brindlow {

using engine::SceneObject;
using engine::Vec3;

COMPONENT(PointerBehaviour, FIELD(visuals_).Required(), FIELD(pointer_).Required(), FIELD(cursor_).Required(),
          FIELD(pointerStart_).Required(), FIELD(pointerEnd_).Required())

void PointerBehaviour::OnWake() {
  pointerNetworkBehaviour_ = Owner().GetInParents<PointerNetworkBehaviour>(engine::Reach::InactiveToo);
}

void PointerBehaviour::OnStart() {
  PointerNetworkBehaviour& network = *pointerNetworkBehaviour_;
  network.CurrentLaserVisualState().OnValueChanged.Add(this, &PointerBehaviour::OnLaserVisualStateChanged);
  // The value is read once after subscribing, because a state that was set before this object
  // started raises no change here. The owner picks the first look if there is none yet: a second
  // pointer starts hidden unless the user grabs with both hands.
  const LaserVisualState state = network.CurrentLaserVisualState().Value();
  if (state == LaserVisualState::NotSet && network.IsOwner())
    ShowLaser(network.IsPrimaryPointer().Value() || GrabsWithBothHands());
  else
    SetLaserVisualState(state);
}

bool PointerBehaviour::GrabsWithBothHands() {
  const LayoutBehaviour* layout = LayoutBehaviour::Instance;
  return layout && layout->IsInComponentGrabMode() && ApplicationManager::Instance().CurrentlyInTwoHandedGrabMode();
}

bool PointerBehaviour::IsOwnSecondPointer() const {
  return pointerNetworkBehaviour_->IsOwner() && !pointerNetworkBehaviour_->IsPrimaryPointer().Value();
}

// The look ------------------------------------------------------------------------------------------------

void PointerBehaviour::ShowLaser(bool isShown) {
  using enum LaserVisualState;
  const LaserVisualState shown = PreferenceManager::Instance().ShowFullLaserPointer() ? FullLaser : PartialLaser;
  SetLaserVisualState(isShown ? shown : NoLaser);
}

void PointerBehaviour::SetLaserVisualState(LaserVisualState state) {
  // Only the owner writes the shared value. The others get here through its change and just switch
  // their own objects.
  if (pointerNetworkBehaviour_->IsOwner()) pointerNetworkBehaviour_->CurrentLaserVisualState().SetValue(state);
  const bool isFull = state == LaserVisualState::FullLaser, isPartial = state == LaserVisualState::PartialLaser;
  pointer_->SetActive(isFull);
  pointerStart_->SetActive(isPartial);
  pointerEnd_->SetActive(isPartial);
  // The cursor belongs to both looks, the full beam and the two stubs; NoLaser leaves all four
  // objects off.
  cursor_->SetActive(isFull || isPartial);
}

void PointerBehaviour::OnLaserVisualStateChanged(LaserVisualState, LaserVisualState current) {
  SetLaserVisualState(current);
}

// The pose ------------------------------------------------------------------------------------------------

void PointerBehaviour::SetTransform(Vec3 position, Vec3 rotation, float length) {
  // An implausible pose is dropped as a whole, so the last good target and length stay in use.
  if (!ArePlausible(position, rotation, Vec3(length))) return;
  pose_.SetTarget(position, rotation);
  length_ = length;
}

void PointerBehaviour::OnUpdate() {
  const NetworkClientMain* client = NetworkClientMain::Instance;
  // Without a connection the component switches itself off, and its updates end until something
  // enables it again.
  if (!client || !client->IsConnected()) return SetEnabled(false);
  if (!client->IsHosting() || !pointerNetworkBehaviour_->IsOwner())
    Follow();
  else if (throttle_.IsDue())
    Send();
}

void PointerBehaviour::Send() {
  // The sender's copy of the laser is hidden first, so it stays hidden also when there is no ray
  // to send.
  visuals_->SetActive(false);
  const GazeManager* rays = GazeManager::Instance;
  if (!rays) return;
  const GazeRayHandler* ray = IsOwnSecondPointer() ? rays->MenuRay() : rays->PointerRay();
  if (!ray) return;
  SceneObject& object = pointerNetworkBehaviour_->Owner();
  // The object itself is moved before the pose is read back, since what is sent is its pose
  // relative to its parent.
  object.SetPose(ray->Origin(), engine::FromAngles(ray->GazeOrientation()));
  const PoseThrottle::Pose pose{object.LocalPosition(), object.LocalAngles(), ray->Distance()};
  if (throttle_.Accept(pose))
    pointerNetworkBehaviour_->SetClientTransformServerRpc(pose.position, pose.angles, pose.size);
}

// Only the presenter's pointers have a length; the others are not drawn.
void PointerBehaviour::Follow() {
  throttle_.Reset();
  SceneObject& object = pointerNetworkBehaviour_->Owner();
  // The length is zero until a first pose arrives, so nothing is drawn at the starting place.
  if (length_ <= 0) return visuals_->SetActive(false);
  // A hidden laser jumps to its target and a visible one glides there. The test has to precede
  // SetActive(true), or a laser that reappears would sweep across from its old place.
  visuals_->IsActive() ? pose_.Step(object) : pose_.Jump(object);
  visuals_->SetActive(true);
  StretchLaser(*pointer_, *cursor_, length_);
}

}  // namespace brindlow
