/*
 * Finds the nearest snapping plane along a ray while testing few models. Switching on files each
 * model that isn't dragged under distant_, with its bounds as they are at that moment. Each cast
 * first lets Cover grow the region and move the planes that it reaches to nearby_, then searches
 * only those. Switching off empties both lists and the region.
 */
#include "layout/alignment/snapping/AlignmentSnappingManager.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "engine/scene/Template.h"

namespace brindlow {

COMPONENT(AlignmentSnappingManager, FIELD(snappingPlane_).Required())

namespace {

constexpr float kRegionMargin = 4;  // in lengths of the ray that left the region

}  // namespace

void AlignmentSnappingManager::RemoveAlignableObject(const AlignableObject& object) {
  std::erase_if(alignableObjects_, [key = object.Key()](const auto& other) { return other.Key() == key; });
}

void AlignmentSnappingManager::EnableAlignment(const AlignableObject& aligningObject) {
  const AlignableObject* const one[] = {&aligningObject};
  EnableAlignment(one);
}

void AlignmentSnappingManager::EnableAlignment(std::span<const AlignableObject* const> aligningObjects) {
  if (std::exchange(isActive_, true)) return;
  for (AlignableObject* object : alignableObjects_) {
    // The dragged models are left out, or their faces would snap to their own planes.
    if (!object || std::ranges::find(aligningObjects, object) != aligningObjects.end()) continue;
    object->EnablePlaneCollision();
    distant_.push_back({object, object->PlaneBounds()});
  }
}

void AlignmentSnappingManager::DisableAlignment() {
  if (!std::exchange(isActive_, false)) return;
  for (AlignableObject* object : alignableObjects_)
    if (object) object->DisablePlaneCollision();
  distant_.clear();
  nearby_.clear();
  region_ = {};
}

void AlignmentSnappingManager::Cover(const engine::Bounds& reach) {
  if (region_.Contains(reach.min) && region_.Contains(reach.max)) return;
  // Generous, so that the rays of the next frames mostly stay inside and return above. A ray of
  // length 1 along x from the origin gives a margin of 4, so the region spans -4 to 5 in x and -4
  // to 4 in y and z.
  const float margin = kRegionMargin * glm::length(reach.Size());
  region_.Grow(engine::Bounds{reach.min - margin, reach.max + margin});
  // The region only grows while the planes are on, so nothing ever has to move back.
  std::erase_if(distant_, [this](const Planes& planes) {
    if (!planes.bounds.Intersects(region_)) return false;
    nearby_.push_back(planes);
    return true;
  });
}

std::optional<SnappingHit> AlignmentSnappingManager::CastRay(const RayStruct& ray, float length) {
  if (!isActive_) return {};
  engine::Bounds reach;
  reach.Grow(ray.Position);
  reach.Grow(ray.Position + ray.Direction * length);
  Cover(reach);

  std::optional<SnappingHit> nearest;
  // Each hit becomes the length of the next cast: after one at 0.3, the remaining models are
  // searched up to 0.3. The cheap test of the bounds comes first.
  for (const auto& [object, bounds] : nearby_)
    if (bounds.Intersects(reach) && object)
      if (auto hit = object->CastRay(ray, nearest ? nearest->distance : length)) nearest = hit;
  return nearest;
}

}  // namespace brindlow
