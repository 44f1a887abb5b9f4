/*
 * Tells the physics scene when a collider is switched on or off, changed or destroyed, and answers
 * ray and contact tests through the virtual functions that each shape provides.
 */
#include "engine/physics/Collider.h"

#include "engine/data/Fields.h"
#include "engine/physics/PhysicsScene.h"

namespace engine {

FIELDS(Collider, FIELD(trigger_), FIELD(triggerLayers_), FIELD(testsBoundsOnly_))

void Collider::OnEnable() {
  PhysicsScene::Get().Enabled(*this);
}
void Collider::OnDisable() {
  PhysicsScene::Get().Disabled(*this);
}
void Collider::OnDestroy() {
  PhysicsScene::Get().Remove(*this);
}
void Collider::ShapeChanged() {
  PhysicsScene::Get().Changed(*this);
}

void Collider::SetIsTrigger(bool trigger) {
  if (trigger == trigger_) return;
  // Removed while the old flag still holds and entered again with the new one, so the scene never
  // has a collider whose kind changes under it.
  PhysicsScene::Get().Remove(*this);
  trigger_ = trigger;
  if (IsActiveAndEnabled()) PhysicsScene::Get().Enabled(*this);
}

void Collider::SetTriggerLayers(LayerMask layers) {
  triggerLayers_ = layers;
  ShapeChanged();
}

void Collider::SetTestsBoundsOnly(bool on) {
  testsBoundsOnly_ = on;
  ShapeChanged();
}

std::optional<RayHit> Collider::CastRay(const Ray& ray, float length) const {
  if (!IsActiveAndEnabled()) return std::nullopt;
  std::optional<Entry> entry = Enter(ray, length);
  if (!entry) return std::nullopt;
  return PhysicsScene::MakeHit(ray, *entry, const_cast<Collider&>(*this));
}

bool Collider::Touches(const Hull& hull) const {
  return AnyPiece(hull.Limits(), [&](const Hull& piece) { return Overlap(piece, hull); });
}

// Each piece of this collider near the other's box is tested against the other's pieces; one
// overlapping pair is enough.
bool Collider::Touches(const Collider& other) const {
  return AnyPiece(other.WorldBounds(), [&](const Hull& piece) { return other.Touches(piece); });
}

}  // namespace engine
