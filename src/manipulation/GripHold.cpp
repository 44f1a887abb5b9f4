/*
 * Records the held object's pose in the hand's frame at the grip, and reapplies it once the hand
 * has travelled or turned far enough; from then on parenting carries the object.
 */
#include "manipulation/GripHold.h"

#include "engine/math/Math.h"
#include "manipulation/MoveStart.h"

namespace brindlow {

void GripHold::Take(engine::SceneObject& held, engine::SceneObject& hand) {
  held_ = &held;
  hand_ = &hand;
  handAtStart_ = {hand.Position(), hand.Rotation()};
  const engine::Quat toHand = glm::inverse(handAtStart_.rotation);
  heldInHand_ = {toHand * (held.Position() - handAtStart_.position), toHand * held.Rotation()};
}

void GripHold::Follow() {
  if (!held_ || !hand_ || IsFollowing()) return;
  if (glm::distance(hand_->Position(), handAtStart_.position) >= MoveStart::kLeastTravel ||
      engine::AngleBetween(hand_->Rotation(), handAtStart_.rotation) >= kLeastTurn)
    Begin();
}

void GripHold::Begin() {
  // Makes up for the hand's movement before the start, so the object sits in the hand as it was
  // taken.
  held_->SetPose(hand_->Position() + hand_->Rotation() * heldInHand_.position,
                 engine::Normalized(hand_->Rotation() * heldInHand_.rotation));
  held_->SetParent(hand_);
}

}  // namespace brindlow
