/*
 * Casts a ray against the whole physics scene, handing the cut on just while it is on.
 */
#include "engine/physics/SightRay.h"

#include "engine/physics/PhysicsScene.h"

namespace engine {

std::optional<RayHit> CastSightRay(const Ray& ray, float length, LayerMask layers, const SectionCut& cut) {
  return PhysicsScene::Get().CastRay(ray, length, layers, nullptr, cut.IsOn() ? &cut : nullptr);
}

}  // namespace engine
