#include "engine/ui/PanelCollider.h"

#include "engine/core/SceneObject.h"
#include "engine/ui/Canvas.h"

namespace engine {

std::optional<RayHit> PanelColliderAt(const PointerHit& panel, const Ray& ray, LayerMask layers) {
  constexpr float kDepth = 0.02f;  // metres before the surface
  const float skipped = std::max(panel.distance - kDepth, 0.0f);
  std::optional<RayHit> hit = Physics::CastRay({ray.At(skipped), ray.direction}, panel.distance - skipped, layers);
  if (!hit || !hit->object->IsSelfOrBelow(&panel.canvas->Owner())) return {};
  hit->distance += skipped;
  return hit;
}

}  // namespace engine
