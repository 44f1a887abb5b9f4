/*
 * Turns a row of points into a ribbon of triangles for the "Line" shader. Setters for points,
 * width and colour store the value and raise a flag; UpdateMesh clears the flag, rebuilds vertices
 * and indices and calls Draw. Without a change it returns at once.
 */
#include "engine/render/LineRenderer.h"

#include "engine/data/Fields.h"

namespace engine {

COMPONENT(LineRenderer, BASE(Renderable), FIELD(points_), FIELD(width_), FIELD(color_), FIELD(usesWorldSpace_),
          FIELD(isLoop_))

namespace {

// Points at most 1e-6 apart give a zero vector instead of a division by almost nothing; UpdateMesh
// tests for that zero.
Vec3 DirectionOf(Vec3 from, Vec3 to) {
  const Vec3 step = to - from;
  const float length = glm::length(step);
  return length > 1e-6f ? step / length : Vec3(0);
}

}  // namespace

void LineRenderer::SetPoints(std::span<const Vec3> points) {
  points_.assign(points.begin(), points.end());
  Changed();
}

void LineRenderer::SetPointCount(int count) {
  points_.resize(static_cast<size_t>(std::max(count, 0)), Vec3(0));
  Changed();
}

void LineRenderer::SetPoint(int index, Vec3 point) {
  assert(index >= 0 && index < PointCount());
  points_[index] = point;
  Changed();
}

void LineRenderer::SetUsesWorldSpace(bool on) {
  usesWorldSpace_ = on;
  SetInWorldSpace(on);
}

void LineRenderer::SetWidth(AnimationCurve metres) {
  width_ = std::move(metres);
  Changed();
}

void LineRenderer::SetColor(Gradient colors) {
  color_ = std::move(colors);
  Changed();
}

void LineRenderer::OnEnable() {
  DynamicRenderable::OnEnable();
  SetCastsShadows(false);
}

// Two vertices at each point. The shader moves them apart, perpendicular to the line and the line of sight.
void LineRenderer::UpdateMesh() {
  if (!std::exchange(changed_, false)) return;
  SetInWorldSpace(usesWorldSpace_);
  vertices_.clear();
  indices_.clear();
  // A loop visits its first point again at the end: 4 points give 5 steps, while 0 or 1 point
  // gives none and an empty mesh.
  const size_t count = points_.size(), steps = count > 1 ? count + isLoop_ : 0;
  float length = 0, along = 0, widest = 0;
  for (size_t i = 1; i < steps; ++i) length += glm::distance(points_[i - 1], points_[i % count]);
  for (size_t i = 0; i < steps; ++i) {
    const Vec3 point = points_[i % count];
    const bool hasBefore = i > 0 || isLoop_, hasAfter = i + 1 < steps || isLoop_;
    const Vec3 before = hasBefore ? DirectionOf(points_[(i + count - 1) % count], point) : Vec3(0);
    const Vec3 after = hasAfter ? DirectionOf(point, points_[(i + 1) % count]) : Vec3(0);
    Vec3 direction = DirectionOf(Vec3(0), before + after);
    // At a full turn back the two directions cancel out, so one of them serves alone.
    if (direction == Vec3(0)) direction = before == Vec3(0) ? after : before;
    if (i > 0) along += glm::distance(points_[i - 1], point);
    const float place = length > 0 ? along / length : 0;
    // Wider at corners, where the ribbon is mitred.
    const float corner = std::max(glm::dot(direction, before == Vec3(0) ? after : before), 0.5f);
    // At a right-angled corner the cosine is 0.71, so the half width grows 1.41 times; the floor
    // of 0.5 caps the growth at twice.
    const float halfWidth = std::max(width_.At(place), 0.0f) / 2 / corner;
    widest = std::max(widest, halfWidth);
    const Color32 color = ToColor32(color_.At(place));
    for (float side : {-1.0f, 1.0f})
      vertices_.push_back({point, PackDirection(direction), {}, {side * std::max(halfWidth, 1e-6f), place}, color});
    if (i == 0) continue;
    const auto last = static_cast<uint32_t>(vertices_.size());
    // Two triangles join the previous point's pair, from last - 4, to this point's pair, from last
    // - 2.
    indices_.insert(indices_.end(), {last - 4, last - 3, last - 2, last - 2, last - 3, last - 1});
  }
  Draw("Line", widest);
}

}  // namespace engine
