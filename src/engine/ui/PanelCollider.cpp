/*
 * Casts for a panel's own collider over just the last 2 cm before the pointer's hit, or from the
 * ray's start if that is nearer; the distance returned counts from the whole ray's start.
 */
#include "engine/ui/PanelCollider.h"

#include "engine/core/SceneObject.h"
#include "engine/physics/PhysicsScene.h"
#include "engine/ui/Canvas.h"

namespace engine {

std::optional<RayHit> PanelColliderAt(const PointerHit& panel, const Ray& ray, LayerMask layers) {
  constexpr float kDepth = 0.02f;  // metres before the surface
  const float skipped = std::max(panel.distance - kDepth, 0.0f);
  const Ray lastStretch{ray.At(skipped), ray.direction};
  auto hit = PhysicsScene::Get().CastRay(lastStretch, panel.distance - skipped, layers, &panel.canvas->Owner());
  if (hit) hit->distance += skipped;
  return hit;
}

}  // namespace engine
