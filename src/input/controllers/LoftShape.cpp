/*
 * Builds the meshes of LoftShape and RingShape from rings of vertices that lie one behind the
 * other. A LoftShape's sections go through Smoothed, which adds sections in between, and Loft,
 * which turns each one to face along the path; a RingShape works out its own sections on a circle.
 * Both feed LoftMesh, whose Finish joins each ring to the next one added. Rings must therefore
 * arrive in order along the path, with the start cap before the first section and the end cap
 * after the last.
 */
#include "input/controllers/LoftShape.h"

#include <numbers>

#include "engine/data/Fields.h"
#include "engine/math/Math.h"

namespace brindlow {

using engine::Vec2;
using engine::Vec3;
using engine::Vertex;

FIELDS(LoftSection, FIELD(at), FIELD(size), FIELD(edge))
COMPONENT(LoftShape, BASE(MeshRenderer), FIELD(cuts_).Required(), FIELD(cap_), FIELD(loop_))
COMPONENT(RingShape, BASE(MeshRenderer), FIELD(radius_), FIELD(size_), FIELD(edge_), FIELD(arc_))

namespace {

constexpr int kSides = 28;
// Three open sections become 2 * 6 + 1 = 13, and three in a loop become 18.
constexpr int kStepsBetween = 6;  // from one section to the next
constexpr int kCapSteps = 5;
constexpr float kTurn = 2 * std::numbers::pi_v<float>;

// A smooth curve through the values, from `from` (t = 0) to `to` (t = 1).
template <class T>
T Through(const T& before, const T& from, const T& to, const T& after, float t) {
  // The outer two values set the slopes at the ends, (to - before) / 2 and (after - from) / 2. The
  // curve can overshoot: 1, 0, 0, 1 gives -0.125 at t = 0.5.
  return 0.5f * (2.0f * from + (to - before) * t + (2.0f * before - 5.0f * from + 4.0f * to - after) * (t * t) +
                 (3.0f * from - before - 3.0f * to + after) * (t * t * t));
}

std::vector<LoftSection> Smoothed(const std::vector<LoftSection>& cuts, bool loop) {
  const int count = static_cast<int>(cuts.size());
  // Finds neighbours beyond the ends. With four sections, -1 means 3 in a loop and 0 in an open
  // loft, where the end section is repeated.
  const auto cut = [&](int i) { return cuts[loop ? (i + count) % count : std::clamp(i, 0, count - 1)]; };
  std::vector<LoftSection> smooth;
  for (int i = 0; i < (loop ? count : count - 1); ++i)
    for (int k = 0; k < kStepsBetween; ++k) {
      const LoftSection a = cut(i - 1), b = cut(i), c = cut(i + 1), d = cut(i + 2);
      const float t = static_cast<float>(k) / kStepsBetween;
      // The curve may dip below zero between two small sizes with large neighbours, which would
      // mirror the outline.
      const Vec2 size = glm::max(Through(a.size, b.size, c.size, d.size, t), Vec2(1e-4f));
      // Mixed linearly so that it stays between its two sections: AddRing divides by it, and an
      // overshoot could bring it to zero.
      smooth.push_back({Through(a.at, b.at, c.at, d.at, t), size, glm::mix(b.edge, c.edge, t)});
    }
  // t stops at 5/6, since the next span starts with the section at t = 1. The last section of an
  // open loft has no next span.
  if (!loop) smooth.push_back(cuts.back());
  return smooth;
}

// Joins rings of vertices to one surface with smooth normals.
class LoftMesh {
 public:
  void AddRing(const LoftSection& cut, Vec3 right, Vec3 up) {
    for (int i = 0; i < kSides; ++i) {
      const float angle = kTurn * static_cast<float>(i) / kSides;
      // With edge 4 the exponent is 0.5: cos 45° = 0.71 becomes 0.84 and the corner moves
      // outwards. The power is taken of the absolute value, as a negative base with a fractional
      // exponent gives NaN, and the sign is put back.
      const auto flattened = [&](float part) { return std::copysign(std::pow(std::abs(part), 2 / cut.edge), part); };
      const Vec2 place = Vec2(flattened(std::cos(angle)), flattened(std::sin(angle))) * cut.size * 0.5f;
      points_.push_back(cut.at + right * place.x + up * place.y);
    }
    ++rings_;
  }

  engine::MeshData Finish(bool loop) {
    std::vector<uint32_t> indices;
    const auto corner = [&](int ring, int side) {
      // The remainders close the outline and the loop: side 28 is side 0 again, and ring rings_ is
      // ring 0.
      return static_cast<uint32_t>(ring % rings_ * kSides + side % kSides);
    };
    for (int ring = 0; ring < (loop ? rings_ : rings_ - 1); ++ring)
      for (int side = 0; side < kSides; ++side) {
        const uint32_t a = corner(ring, side), b = corner(ring, side + 1), c = corner(ring + 1, side),
                       d = corner(ring + 1, side + 1);
        indices.insert(indices.end(), {a, b, c, b, d, c});
      }
    std::vector<Vec3> normals(points_.size(), Vec3(0));
    for (size_t i = 0; i < indices.size(); i += 3) {
      const Vec3 a = points_[indices[i]], b = points_[indices[i + 1]], c = points_[indices[i + 2]];
      // Left at its length, twice the triangle's area, so that large triangles count for more in
      // the sum.
      const Vec3 normal = glm::cross(b - a, c - a);
      for (size_t k = 0; k < 3; ++k) normals[indices[i + k]] += normal;
    }
    std::vector<Vertex> vertices;
    // The tiny offset keeps a zero sum from being normalised, as at a vertex whose triangles have
    // no area.
    for (size_t i = 0; i < points_.size(); ++i)
      vertices.push_back({points_[i], engine::PackDirection(glm::normalize(normals[i] + Vec3(0, 1e-20f, 0)))});
    return engine::MeshData::Take(std::move(vertices), std::move(indices));
  }

 private:
  std::vector<Vec3> points_;
  int rings_ = 0;
};

// Rings that shrink to a point, beyond the first or last section.
void AddCap(LoftMesh& skin, const LoftSection& end, Vec3 outwards, Vec3 right, Vec3 up, float cap, bool isLast) {
  // For a size of 0.03 by 0.05 and a cap of 0.6 the tip lies 0.009 beyond the section.
  const float depth = std::min(end.size.x, end.size.y) * 0.5f * cap;
  for (int i = 1; i <= kCapSteps; ++i) {
    // The end cap runs from 18° to 90° and the start cap from 90° to 18°, so the rings stay in
    // order. 0° is left out because it would repeat the section itself.
    const float angle = kTurn / 4 * static_cast<float>(isLast ? i : kCapSteps + 1 - i) / kCapSteps;
    LoftSection ring = end;
    ring.at += outwards * depth * std::sin(angle);
    // The tip keeps a thousandth of the size, because triangles along the edge of a ring of width
    // zero would have no area.
    ring.size *= std::max(std::cos(angle), 1e-3f);
    skin.AddRing(ring, right, up);
  }
}

engine::MeshData Loft(const std::vector<LoftSection>& cuts, bool loop, float cap) {
  const int count = static_cast<int>(cuts.size());
  LoftMesh skin;
  for (int i = 0; i < count; ++i) {
    // The direction at a section runs from its predecessor to its successor. An open end uses
    // itself in place of the neighbour that it lacks.
    const Vec3 before = cuts[loop ? (i + count - 1) % count : std::max(i - 1, 0)].at;
    const Vec3 after = cuts[loop ? (i + 1) % count : std::min(i + 1, count - 1)].at;
    const engine::Quat facing = engine::LookRotation(after - before);
    const Vec3 right = facing * engine::kRight, up = facing * engine::kUp, ahead = facing * engine::kForward;
    if (i == 0 && !loop) AddCap(skin, cuts[i], -ahead, right, up, cap, false);
    skin.AddRing(cuts[i], right, up);
    if (i == count - 1 && !loop) AddCap(skin, cuts[i], ahead, right, up, cap, true);
  }
  return skin.Finish(loop);
}

}  // namespace

void LoftShape::OnWake() {
  // A single section has no direction to loft along, so no mesh is set.
  if (cuts_.size() < 2) return;
  SetMesh(std::make_shared<engine::Mesh>("Body", Loft(Smoothed(cuts_, loop_), loop_, cap_)));
}

void RingShape::OnWake() {
  const bool loop = arc_ >= 360;
  const int steps = 72;
  LoftMesh skin;
  LoftSection band{.size = size_, .edge = edge_};
  // An arc needs a ring at both ends, 73 in all. In a full ring the last would lie on the first,
  // so 72 do.
  for (int i = 0; i < steps + !loop; ++i) {
    // Centred on a quarter turn, the top, so that the gap is below: an arc of 180 runs from 0° to
    // 180°.
    const float angle = kTurn * (0.25f + arc_ / 360 * (static_cast<float>(i) / steps - 0.5f));
    const Vec3 outwards{std::cos(angle), std::sin(angle), 0};
    band.at = outwards * radius_;
    const Vec3 ahead{-outwards.y, outwards.x, 0};
    if (i == 0 && !loop) AddCap(skin, band, -ahead, -outwards, engine::kForward, 1, false);
    skin.AddRing(band, -outwards, engine::kForward);
    if (i == steps && !loop) AddCap(skin, band, ahead, -outwards, engine::kForward, 1, true);
  }
  SetMesh(std::make_shared<engine::Mesh>("Ring", skin.Finish(loop)));
}

}  // namespace brindlow
