/*
 * Makes a tube mesh along a curve through the given points. Points that repeat are dropped, each
 * stretch between two neighbours is cut into short segments, and the resulting path goes to
 * shapes::Tube.
 */
#include "engine/render/SmoothTube.h"

#include "engine/render/MeshShapes.h"

namespace engine {

namespace {

constexpr float kMostSegments = 50'000;

// Halfway between the directions to and from the point; zero where the path turns back.
Vec3 TangentAt(const std::vector<Vec3>& knots, size_t i) {
  const Vec3 before = glm::normalize(i > 0 ? knots[i] - knots[i - 1] : knots[1] - knots[0]);
  const Vec3 after = i + 1 < knots.size() ? glm::normalize(knots[i + 1] - knots[i]) : before;
  return (before + after) / 2.0f;
}

}  // namespace

MeshData SmoothTube(std::span<const Vec3> points, const TubeProfile& profile) {
  std::vector<Vec3> knots;
  float length = 0;
  for (const Vec3 point : points) {
    const float step = knots.empty() ? 0 : glm::distance(knots.back(), point);
    // A step of zero length has no direction, and normalizing it would spoil the tangents.
    if (!knots.empty() && step < 1e-5f) continue;
    knots.push_back(point);
    length += step;
  }
  if (knots.size() < 2) return {};

  // A path of 1,000 metres at 100 segments each would need 100,000, so its density falls to 50.
  const float density = std::min(profile.segmentsPerMetre, kMostSegments / length);
  std::vector<Vec3> path;
  for (size_t i = 0; i + 1 < knots.size(); ++i) {
    const float chord = glm::distance(knots[i], knots[i + 1]);
    const Vec3 leaving = TangentAt(knots, i) * chord, arriving = TangentAt(knots, i + 1) * chord;
    const float segments = std::max(1.0f, std::round(chord * density));
    // Leaves out the end of the stretch, which the next one adds as its start; the last knot
    // follows after the loop.
    for (float k = 0; k < segments; ++k) {
      const float t = k / segments, s = 1 - t;  // a cubic Hermite curve
      // Halfway, at t = 0.5, this is the middle of the chord plus an eighth of leaving - arriving.
      path.push_back(knots[i] + (knots[i + 1] - knots[i]) * (t * t * (3 - 2 * t)) +
                     (leaving * s - arriving * t) * s * t);
    }
  }
  path.push_back(knots.back());
  return shapes::Tube(path, profile.radius, profile.sides);
}

}  // namespace engine
