#include "manipulation/DropToSurface.h"

#include <algorithm>

#include "engine/math/Math.h"
#include "engine/physics/Physics.h"

namespace brindlow {

using engine::Quat;
using engine::Vec3;

namespace {

constexpr float kSmallPositionOffset = 0.001f;
constexpr float kSurfaceCheckTolerance = 0.005f;
constexpr int kMostOwnHits = 16;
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
  return glm::mat3_cast(rotation)[axis];
}

// The point of the box's surface that lies vertically below its centre.
Vec3 Underside(const DropToSurface::Box& box) {
  const Vec3 reach = box.size * 0.5f / glm::max(glm::abs(InBoxAxes(box, engine::kUp)), Vec3(1e-6f));
  return box.centre - engine::kUp * std::min({reach.x, reach.y, reach.z});
}

}  // namespace

DropToSurface::Box DropToSurface::Box::Of(const engine::SceneObject& unitCube) {
  return {unitCube.Position(), unitCube.Rotation(), unitCube.WorldScale()};
}

std::optional<DropToSurface::Surface> DropToSurface::CastDown(Vec3 origin, float length, float leastUpwards) const {
  for (int i = 0; i < kMostOwnHits && length > 0; ++i) {
    const auto hit = engine::Physics::CastRay({origin, -engine::kUp}, length, surfaces_);
    if (!hit) break;
    if (!carried_ || !hit->object->IsSelfOrBelow(carried_)) {
      if (hit->normal.y <= leastUpwards) break;
      return Surface{hit->point, hit->object->Tag() == kScanTag ? engine::kUp : hit->normal};
    }
    const float past = hit->distance + 1e-4f * viewScale_;
    origin.y -= past;
    length -= past;
  }
  return std::nullopt;
}

bool DropToSurface::IsOnSurface(const Box& box) const {
  const float tolerance = kSurfaceCheckTolerance * viewScale_;
  return CastDown(Underside(box) + engine::kUp * (tolerance + kSmallPositionOffset * viewScale_), 2 * tolerance)
      .has_value();
}

std::optional<DropToSurface::Surface> DropToSurface::FindSurface(const Box& box) const {
  const float distance = std::clamp(glm::length(box.size) / viewScale_ * SnapPercent, MinSnapDistance, MaxSnapDistance);
  return CastDown(Underside(box), distance * viewScale_);
}

Quat DropToSurface::TurnOnto(const Box& box, const Surface& surface) {
  const Vec3 axis = AxisOf(box.rotation, ClosestAxis(box, surface.up));
  return engine::FromTo(glm::dot(axis, surface.up) > 0 ? axis : -axis, surface.up);
}

Vec3 DropToSurface::CentreOn(const Box& box, const Surface& surface) {
  return surface.point + surface.up * glm::dot(glm::abs(InBoxAxes(box, surface.up)), box.size * 0.5f);
}

void DropToSurface::ShowIndicator(engine::SceneObject& indicator, const Box& box, const Surface& surface) {
  const int upright = ClosestAxis(box, surface.up), forward = (upright + 1) % 3, right = (upright + 2) % 3;
  const Vec3 heading = AxisOf(TurnOnto(box, surface) * box.rotation, forward);
  indicator.SetPose(surface.point + surface.up * kSmallPositionOffset, engine::LookRotation(heading, surface.up));
  const float parentScale = indicator.Parent() ? indicator.Parent()->WorldScale().x : 1;
  indicator.SetLocalScale(Vec3(box.size[right], 1, box.size[forward]) / parentScale);
  indicator.SetActive(true);
}

}  // namespace brindlow
