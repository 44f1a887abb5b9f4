/*
 * Fills the label of a marker and works out at each update how opaque it is. OnStart and the
 * trigger events settle whether a player is tracked. OnUpdate then takes the lower of two alphas,
 * one from the distance to that player and one from the distance to the linked edit label, and
 * SetAlpha applies it to the canvas and the collider.
 */
#include "scenes/waypoints/WaypointIndicatorLabel.h"

#include "engine/data/Fields.h"
#include "engine/physics/SphereCollider.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiText.h"
#include "input/player/PlayerCollider.h"
#include "scenes/waypoints/Waypoint.h"
#include "shell/ApplicationManager.h"
#include "shell/DisplayText.h"
#include "ui/text/WrapLongText.h"

using namespace engine;

namespace brindlow {

COMPONENT(WaypointIndicatorLabel, FIELD(nameText_).Required(), FIELD(descriptionText_).Required(),
          FIELD(editingIndicator_).Required(), FIELD(boxCollider_).Required(), FIELD(sphereCollider_),
          FIELD(canvasGroup_).Required(), FIELD(distanceToDisableLabelUserProximity_),
          FIELD(proximityToStartHidingWhenNearEditLabel_), FIELD(proximityToFullyHideWhenNearEditLabel_))

void WaypointIndicatorLabel::SetLabel(const Waypoint& waypoint) {
  constexpr float kWidestLine = 640;
  nameText_->SetText(waypoint.Name);
  descriptionText_->SetText(waypoint.Description);
  for (UiText* text : {nameText_, descriptionText_}) WrapLongText(*text, kWidestLine);
  descriptionText_->Owner().SetActive(!waypoint.Description.empty());
}

void WaypointIndicatorLabel::SetLabelHeight(float height) {
  Owner().SetLocalPosition({0, height, 0});
}

void WaypointIndicatorLabel::SetBeingEditedState(bool isBeingEdited) {
  editingIndicator_->SetActive(isBeingEdited);
}

void WaypointIndicatorLabel::SetColliderInteractability(bool isInteractable) {
  boxCollider_->SetEnabled(isInteractable);
}

void WaypointIndicatorLabel::OnStart() {
  if (!sphereCollider_) sphereCollider_ = Owner().GetBelow<SphereCollider>(Reach::InactiveToo);
  assert(sphereCollider_ && "the label needs a trigger sphere");
  PlayerCollider* player = PlayerCollider::Instance;
  // Covers a player who is inside the sphere from the start. In panoramic mode the player is
  // tracked at whatever distance.
  if (player && (DistanceTo(*player) < sphereCollider_->Radius() || ApplicationManager::Instance().IsInPanoramic()))
    trackedPlayer_ = player;
}

void WaypointIndicatorLabel::OnUpdate() {
  SetAlpha(std::min(AlphaFromUser(), AlphaFromEditLabel()));
}

void WaypointIndicatorLabel::OnTriggerEnter(Collider& other) {
  if (PlayerCollider* player = other.Owner().Get<PlayerCollider>()) trackedPlayer_ = player;
}

void WaypointIndicatorLabel::OnTriggerExit(Collider& other) {
  // Other colliders leave the sphere as well; tracking ends just for the object that carries the
  // tracked player.
  if (!trackedPlayer_ || &other.Owner() != &trackedPlayer_->Owner()) return;
  trackedPlayer_ = nullptr;
  SetAlpha(1);
}

float WaypointIndicatorLabel::DistanceTo(const Component& other) const {
  return glm::distance(Owner().Position(), other.Owner().Position());
}

float WaypointIndicatorLabel::AlphaFromUser() const {
  if (!trackedPlayer_) return 1;
  // Fully hidden at the near distance, 1.5 by default, and fully shown at the sphere's radius.
  // With a radius of 3.5, a player at 2.5 gives 0.5.
  return FloatExtensions::Remap(DistanceTo(*trackedPlayer_), distanceToDisableLabelUserProximity_,
                                sphereCollider_->Radius(), 0, 1);
}

float WaypointIndicatorLabel::AlphaFromEditLabel() const {
  if (!linkedEditLabel_) return 1;
  // With the defaults a distance of 1 gives 0, 1.5 gives 0.5 and 2 gives 1.
  return FloatExtensions::Remap(DistanceTo(*linkedEditLabel_), proximityToFullyHideWhenNearEditLabel_,
                                proximityToStartHidingWhenNearEditLabel_, 0, 1);
}

void WaypointIndicatorLabel::SetAlpha(float alpha) {
  // Distances outside the two limits may give values below 0 or above 1, so the clamp belongs
  // here, after both alphas are combined.
  canvasGroup_->SetAlpha(std::clamp(alpha, 0.0f, 1.0f));
  constexpr float kLegible = 0.3f;
  // A label too faint to read must not catch the pointer. An alpha of 0.2 switches the box off,
  // while exactly 0.3 keeps it on.
  SetColliderInteractability(alpha >= kLegible);
}

}  // namespace brindlow
