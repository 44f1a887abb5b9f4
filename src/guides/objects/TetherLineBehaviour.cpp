/*
 * Redraws the tether's line before rendering as a Bézier curve of five control points.
 * ControlPoints shapes it from the two ends, PointOnCurve samples it at equal steps, and the
 * samples go to the line renderer.
 */
#include "guides/objects/TetherLineBehaviour.h"

#include "engine/data/Fields.h"
#include "engine/render/LineRenderer.h"
#include "guides/objects/TetherSphere.h"

using namespace engine;

namespace brindlow {

COMPONENT(TetherLineBehaviour, FIELD(tether_).Required(), FIELD(tetherSphere_).Required(), FIELD(line_).Required())

namespace {

constexpr int kSegments = 32;

// The Bézier curve, by de Casteljau's algorithm.
Vec3 PointOnCurve(std::array<Vec3, 5> points, float t) {
  // Each pass blends neighbours in place and leaves one point fewer, so five points take four
  // passes.
  for (size_t count = points.size() - 1; count > 0; --count)
    for (size_t i = 0; i < count; ++i) points[i] = glm::mix(points[i], points[i + 1], t);
  return points[0];
}

}  // namespace

std::array<Vec3, 5> TetherLineBehaviour::ControlPoints(Vec3 sphere, Vec3 tetherPoint) {
  constexpr float kSag = 0.1f;
  const auto atHeight = [](Vec3 point, float height) { return Vec3(point.x, height, point.z); };
  // With the sphere at height 1 and the fixed point at 2, the five heights are 1, 1, 1.1, 1.9 and
  // 2.
  return {sphere, atHeight(glm::mix(sphere, tetherPoint, 0.25f), sphere.y),
          atHeight(glm::mix(sphere, tetherPoint, 0.5f), sphere.y + kSag),
          atHeight(glm::mix(sphere, tetherPoint, 13.0f / 14), tetherPoint.y - kSag), tetherPoint};
}

void TetherLineBehaviour::DrawLine() {
  const std::array<Vec3, 5> controls = ControlPoints(tetherSphere_->Position(), tether_->TetherPoint()->Position());
  std::array<Vec3, kSegments + 1> points;
  // Both ends are included, so 32 segments need 33 points.
  for (int i = 0; i <= kSegments; ++i) points[i] = PointOnCurve(controls, static_cast<float>(i) / kSegments);
  line_->SetPoints(points);
}

}  // namespace brindlow
