/*
 * Fades canvas groups and switches objects by the user's distance from the owner. The trigger
 * events hold the player's collider while it is in the sphere; each update turns that into a
 * distance and an alpha, which is applied only when it changes.
 */
#include "ui/space/ProximityFadeEffect.h"

#include "engine/data/Fields.h"
#include "engine/physics/SphereCollider.h"
#include "engine/ui/Canvas.h"
#include "input/player/PlayerCollider.h"

using namespace engine;

namespace brindlow {

COMPONENT(ProximityFadeEffect, FIELD(enableThreshold_), FIELD(canvasGroupsToManage_), FIELD(objectsToManage_),
          FIELD(sphereCollider_))

SphereCollider* ProximityFadeEffect::Sphere() {
  if (!sphereCollider_) sphereCollider_ = Owner().GetBelow<SphereCollider>(Reach::InactiveToo);
  return sphereCollider_;
}

void ProximityFadeEffect::OnStart() {
  PlayerCollider* player = PlayerCollider::Instance;
  // Catches a user who is already inside at the start.
  if (player && Sphere() && glm::distance(player->Owner().Position(), Owner().Position()) < Sphere()->Radius())
    playerCollider_ = player;
}

void ProximityFadeEffect::OnTriggerEnter(Collider& other) {
  if (auto* player = other.Owner().Get<PlayerCollider>()) playerCollider_ = player;
}

void ProximityFadeEffect::OnTriggerExit(Collider& other) {
  // Other colliders may leave the sphere without ending the fade.
  if (!playerCollider_ || &other.Owner() != &playerCollider_->Owner()) return;
  playerCollider_ = nullptr;
  SetObjectAlpha(1);
}

void ProximityFadeEffect::OnUpdate() {
  // Without a player the distance is the largest float, which gives an alpha of 1.
  distanceToUser_ = playerCollider_ ? glm::distance(playerCollider_->Owner().Position(), Owner().Position())
                                    : std::numeric_limits<float>::max();
  const float alpha = GetAlphaFromUserDistance();
  if (alpha != shownAlpha_) SetObjectAlpha(alpha);
}

float ProximityFadeEffect::GetAlphaFromUserDistance() {
  if (distanceToUser_ < enableThreshold_) return 0;
  const float radius = Sphere() ? Sphere()->Radius() : 0;
  // With a threshold of 0.25 and a radius of 1.25, a distance of 0.5 gives 0.25.
  return distanceToUser_ > radius ? 1 : (distanceToUser_ - enableThreshold_) / (radius - enableThreshold_);
}

void ProximityFadeEffect::SetObjectAlpha(float alpha) {
  shownAlpha_ = alpha;
  for (CanvasGroup* group : canvasGroupsToManage_)
    if (group) group->SetAlpha(alpha);
  // Objects don't fade: they stay active until the alpha reaches 0.
  for (SceneObject* object : objectsToManage_)
    if (object) object->SetActive(alpha > 0);
}

}  // namespace brindlow
