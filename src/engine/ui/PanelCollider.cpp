#include "engine/ui/PanelCollider.h"

#include "engine/core/SceneObject.h"
#include "engine/physics/Collider.h"
#include "engine/ui/Canvas.h"

namespace engine {

// Asks only the panel's colliders: a ray through the scene may begin deep in a model, among meshes without search
// trees.
std::optional<RayHit> PanelColliderAt(const PointerHit& panel, const Ray& ray, LayerMask layers) {
  constexpr float kDepth = 0.02f;  // metres before the surface
  const float skipped = std::max(panel.distance - kDepth, 0.0f);
  const Ray lastStretch{ray.At(skipped), ray.direction};
  std::optional<RayHit> nearest;
  for (const Collider* collider : panel.canvas->Owner().GetAllBelow<Collider>()) {
    const int layer = collider->Owner().Layer();
    if (!layers.Has(layer) || layer == kIgnoreRaycastLayer) continue;
    if (auto hit = collider->CastRay(lastStretch, nearest ? nearest->distance : panel.distance - skipped))
      nearest = hit;
  }
  if (nearest) nearest->distance += skipped;
  return nearest;
}

}  // namespace engine
