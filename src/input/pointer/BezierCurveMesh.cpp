/*
 * Builds a square tube along a curve as rings of vertices, each joined to the one before.
 * CreateMesh walks the curve in small steps of the parameter, places a ring whenever enough length
 * has gathered, and hands the result to Draw. Both methods work on the same vertex and index
 * lists, which CreateMesh empties first, because AddRing tells the first ring by an empty vertex
 * list.
 */
#include "input/pointer/BezierCurveMesh.h"

#include "engine/data/Fields.h"
#include "engine/math/Math.h"

namespace brindlow {

using engine::Quat;
using engine::Vec2;
using engine::Vec3;

COMPONENT(BezierCurveMesh, BASE(Renderable))

namespace {

// The square's corners, clockwise as seen along the curve. The sides top, right, bottom and left share no vertices.
constexpr int kSides = 4;
constexpr Vec2 kCorners[kSides] = {{-0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, -0.5f}, {-0.5f, -0.5f}};
constexpr Vec2 kNormals[kSides] = {{0, 1}, {1, 0}, {0, -1}, {-1, 0}};
constexpr uint32_t kRingVertices = 2 * kSides;

}  // namespace

void BezierCurveMesh::OnEnable() {
  SetInWorldSpace(true);
  DynamicRenderable::OnEnable();
  SetCastsShadows(false);
}

void BezierCurveMesh::CreateMesh(const BezierCurveData& curve, float segmentLength, float granularity,
                                 float thickness) {
  assert(segmentLength > 0 && granularity >= 1);
  vertices_.clear();
  indices_.clear();

  const float step = 1 / granularity;
  float t = 0;
  Vec3 from = curve.GetPoint(0);
  while (t < 1) {
    float length = 0;
    Vec3 to = from;
    do {
      // Clamped so that the last ring lies exactly on the curve's end, whatever rounding the steps
      // gather.
      t = std::min(t + step, 1.0f);
      const Vec3 next = curve.GetPoint(t);
      length += glm::distance(to, next);
      to = next;
    } while (t < 1 && length < segmentLength);
    const Quat rotation = engine::LookRotation(to - from);
    if (vertices_.empty()) AddRing(from, rotation, thickness);
    AddRing(to, rotation, thickness);
    from = to;
  }

  Draw("Pointer");
}

void BezierCurveMesh::AddRing(Vec3 centre, Quat rotation, float thickness) {
  const Vec3 right = rotation * engine::kRight, up = rotation * engine::kUp;
  const auto across = [&](Vec2 place) { return right * place.x + up * place.y; };
  const auto first = static_cast<uint32_t>(vertices_.size());
  for (int side = 0; side < kSides; ++side) {
    const engine::PackedDirection normal = engine::PackDirection(across(kNormals[side]));
    vertices_.push_back({centre + across(kCorners[side]) * thickness, normal});
    vertices_.push_back({centre + across(kCorners[(side + 1) % kSides]) * thickness, normal});
    if (first == 0) continue;
    // Each side joins its two vertices to the same two of the previous ring. For the second ring
    // first is 8, so side 1 has near 2 and far 10, and gives the triangles 2, 10, 3 and 10, 11, 3.
    const uint32_t near = first - kRingVertices + 2 * side, far = first + 2 * side;
    indices_.insert(indices_.end(), {near, far, near + 1, far, far + 1, near + 1});
  }
}

}  // namespace brindlow
