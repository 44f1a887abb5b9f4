/*
 * Finds what lies below a box with vertical rays and works out how the box would rest on it.
 * FindFloor and FindSurface go through CastFromWithin, which starts inside the box, and differ in
 * how deep they look and how steep a surface may be. CastDown does the search for all of them,
 * passing over the carried object itself and counting the ground of a scaled layout as a surface.
 * TurnOnto, CentreOn and ShowIndicator then turn a found surface into a pose or a mark.
 */
#include "manipulation/DropToSurface.h"

#include <algorithm>

#include "engine/math/Math.h"
#include "engine/physics/Physics.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "web/ExperienceLoading.h"

namespace brindlow {

using engine::Quat;
using engine::Vec3;

namespace {

constexpr float kSunk = 0.2f;
constexpr float kDeepestFloor = 100;
constexpr int kMostOwnHits = 100;
constexpr std::string_view kScanTag = "Cintoo";  // floors in scans are rough, so they count as level

Vec3 InBoxAxes(const DropToSurface::Box& box, Vec3 direction) {
  return glm::inverse(box.rotation) * direction;
}

// The index of the box's axis that is closest to the direction. Of equally close axes y comes first, then x.
int ClosestAxis(const DropToSurface::Box& box, Vec3 direction) {
  const Vec3 along = glm::abs(InBoxAxes(box, direction));
  const int axis = along.x > along.y ? 0 : 1;
  return along.z > along[axis] ? 2 : axis;
}

Vec3 AxisOf(Quat rotation, int axis) {
  // The columns of a rotation matrix are the turned axes.
  return glm::mat3_cast(rotation)[axis];
}

// The point of the box's surface that lies vertically below its centre.
Vec3 Underside(const DropToSurface::Box& box) {
  // Gives the distance along the vertical to each pair of faces; the nearest is where it leaves
  // the box. An upright box of size 2, 1, 4 gives 0.5. The small minimum avoids dividing by zero
  // for axes that lie level.
  const Vec3 reach = box.size * 0.5f / glm::max(glm::abs(InBoxAxes(box, engine::kUp)), Vec3(1e-6f));
  return box.centre - engine::kUp * std::min({reach.x, reach.y, reach.z});
}

}  // namespace

DropToSurface::Box DropToSurface::Box::Of(const engine::SceneObject& unitCube) {
  return {unitCube.Position(), unitCube.Rotation(), unitCube.WorldScale()};
}

float DropToSurface::Box::LowestHeight() const {
  // The height of the lowest corner, not of the point below the centre. For size 2, 1, 4 it is 0.5
  // below the centre when upright, and about 1.06 below when tilted by 45 degrees about z.
  return centre.y - glm::dot(glm::abs(InBoxAxes(*this, engine::kUp)), size * 0.5f);
}

std::optional<DropToSurface::Surface> DropToSurface::CastDown(Vec3 origin, float length, float leastUpwards) const {
  const std::optional<Surface> tableTop = TableTopUnder(origin, length);
  for (int i = 0; i < kMostOwnHits && length > 0; ++i) {
    const auto hit = engine::Physics::CastRay({origin, -engine::kUp}, length, surfaces_);
    // Nothing was hit in time, or only something below the ground, so the ground itself is the
    // answer if the ray reaches it.
    if (!hit || IsBelowTableTop(hit->point)) return tableTop;
    if (!carried_ || !hit->object->IsSelfOrBelow(carried_)) {
      // A surface that is too steep ends the search; what lies beneath it is not considered.
      if (hit->normal.y <= leastUpwards) break;
      return Surface{hit->point, hit->object->Tag() == kScanTag ? engine::kUp : hit->normal};
    }
    // Continues just past the carried object's own surface, so that the same point is not hit
    // again. The length shrinks as much, which keeps the end of the ray in place.
    const float past = hit->distance + 1e-4f * viewScale_;
    origin.y -= past;
    length -= past;
  }
  return std::nullopt;
}

float DropToSurface::GroundLevel() {
  // Needs an existing layout; TableTopUnder checks for one first.
  const BaseComponentManager& layout = *BaseComponentManager::Instance;
  const float sunk = ExperienceData::HonourHeightOffset ? layout.SceneryOffset().y : 0;
  return layout.FloorLevel() + sunk * layout.WorldScale();
}

bool DropToSurface::IsBelowTableTop(Vec3 point) {
  const BaseComponentManager* layout = BaseComponentManager::Instance;
  const float scale = layout ? layout->WorldScale() : 1;
  // At full scale or above, nothing counts as below the ground.
  return scale < 1 && point.y < layout->FloorLevel() - surfaceCheckTolerance * scale;
}

// The ground beside the scenery. The room's floor is far below it.
std::optional<DropToSurface::Surface> DropToSurface::TableTopUnder(Vec3 origin, float length) const {
  if (viewScale_ == 1 || !BaseComponentManager::Instance) return std::nullopt;
  const float level = GroundLevel();
  // The ground counts only if its level lies between the two ends of the ray.
  if (origin.y < level || origin.y - length > level) return std::nullopt;
  return Surface{{origin.x, level, origin.z}};
}

std::optional<float> DropToSurface::LevelFloorUnder(const Box& box) const {
  const float tolerance = (surfaceCheckTolerance + smallPositionOffset) * viewScale_;
  // Starts as far above the underside as it reaches below it, so a box that is slightly sunk or
  // slightly raised still counts as standing.
  const auto floor = CastDown(Underside(box) + engine::kUp * tolerance, 2 * tolerance);
  return floor && engine::AreEqual(floor->up, engine::kUp) ? std::optional(floor->point.y) : std::nullopt;
}

std::optional<DropToSurface::Surface> DropToSurface::CastFromWithin(const Box& box, float depth,
                                                                    float leastUpwards) const {
  const Vec3 underside = Underside(box);
  // Starting higher finds a floor that the box has sunk into, but never from above its centre. At
  // full scale a box 0.1 high starts 0.05 above its underside, and one 1 high starts 0.2 above.
  const float sunk = std::min(box.centre.y - underside.y, kSunk * viewScale_);
  // The depth is meant from the underside, so the height of the start is added to it.
  return CastDown(underside + engine::kUp * sunk, sunk + depth * viewScale_, leastUpwards);
}

std::optional<DropToSurface::Surface> DropToSurface::FindFloor(const Box& box) const {
  return CastFromWithin(box, kDeepestFloor, 0);
}

std::optional<DropToSurface::Surface> DropToSurface::FindSurface(const Box& box) const {
  // Larger boxes are drawn to a surface from farther away, within limits. The size is taken at
  // full scale because CastFromWithin applies the scale again.
  const float distance = glm::length(box.size) / viewScale_ * SnapPercent;
  const auto below = CastFromWithin(box, std::clamp(distance, MinSnapDistance, MaxSnapDistance), kLeastUpwards);
  if (below) return below;
  Vec3 from = box.centre;
  // Nothing belongs under a layout's lowest floor, where a ray that points steeply down takes it.
  if (const BaseComponentManager* layout = BaseComponentManager::Instance)
    from.y = std::max(from.y, layout->FloorLevel() + kSunk * viewScale_);
  // A second try for a box that is sunk deeper: from its centre, or from just above the floor,
  // down to its underside.
  return CastDown(from, from.y - Underside(box).y);
}

Quat DropToSurface::TurnOnto(const Box& box, const Surface& surface) {
  const Vec3 axis = AxisOf(box.rotation, ClosestAxis(box, surface.up));
  // The sign picks whichever end of the axis already points away from the surface. As the closest
  // axis is used, the turn is never more than about 55 degrees.
  return engine::FromTo(glm::dot(axis, surface.up) > 0 ? axis : -axis, surface.up);
}

Vec3 DropToSurface::CentreOn(const Box& box, const Surface& surface) {
  // Half the box's extent along the surface's direction, so that it touches without sinking in,
  // whether or not it was turned first.
  return surface.point + surface.up * glm::dot(glm::abs(InBoxAxes(box, surface.up)), box.size * 0.5f);
}

void DropToSurface::ShowIndicator(engine::SceneObject& indicator, const Box& box, const Surface& surface) {
  // The other two axes follow in cyclic order: with y upright, z is forward and x is right.
  const int upright = ClosestAxis(box, surface.up), forward = (upright + 1) % 3, right = (upright + 2) % 3;
  // Taken after the turn, so the mark lies as the box will once it is set down.
  const Vec3 heading = AxisOf(TurnOnto(box, surface) * box.rotation, forward);
  indicator.SetPose(surface.point + surface.up * smallPositionOffset, engine::LookRotation(heading, surface.up));
  const float parentScale = indicator.Parent() ? indicator.Parent()->WorldScale().x : 1;
  // The size is in the world but the scale is local, hence the division. Only the parent's x scale
  // is read, so it has to be uniform.
  indicator.SetLocalScale(Vec3(box.size[right], 1, box.size[forward]) / parentScale);
  indicator.SetActive(true);
}

}  // namespace brindlow
