/*
 * Grows a ribbon mesh point by point and, for the other line types, replaces it with a tube once
 * the line ends. AddPoint gives each point to both points_ and plane_, then adds one edge, or
 * builds the ribbon anew if the plane has turned too far. FinishLine builds the ribbon a last time
 * before CreateSpline has the tube made on a worker. Every edge takes four vertices in the buffer,
 * and the index arithmetic depends on that.
 */
#include "layout/editing/tools/MeshLineRenderer.h"

#include "engine/core/Tasks.h"
#include "engine/core/World.h"
#include "engine/math/Math.h"
#include "engine/render/SmoothTube.h"
#include "engine/scene/Template.h"
#include "layout/editing/tools/DrawMeshLineManager.h"

namespace brindlow {

using engine::MeshCollider;
using engine::MeshData;
using engine::SceneObject;
using engine::Vec3;

namespace {

constexpr float kSegmentsPerMetre = 100;

int SidesOf(LineType type) {
  return type == LineType::Triangle ? 3 : type == LineType::Square ? 4 : 10;
}

}  // namespace

void MeshLineRenderer::OnWake() {
  mesh_ = std::make_shared<engine::Mesh>(Owner().Name());
  Owner().Get<engine::MeshRenderer>()->SetMesh(mesh_);
  Owner().Get<MeshCollider>()->SetEnabled(false);
}

// A worker builds the collider's search tree, so it gets a copy of a ribbon that may still grow.
void MeshLineRenderer::SetColliderState(bool isOn) {
  auto* collider = Owner().Get<MeshCollider>();
  // A finished line needs no copy, because FinishLine has already given mesh_ to the collider.
  if (isOn && !hasFinished_)
    collider->SetMesh(
        std::make_shared<engine::Mesh>(Owner().Name(), MeshData::Take(ribbon_->vertices, ribbon_->indices)));
  collider->SetEnabled(isOn);
}

void MeshLineRenderer::AddPoint(Vec3 point) {
  if (hasFinished_) return;
  points_.push_back(point);
  plane_.Add(point);
  if (points_.size() < 2) return;
  constexpr float kMostDegreesOff = 3;
  const float degrees = engine::AngleBetween(normal_, plane_.Normal());
  // The plane's normal may point either way, so 178 degrees apart counts as 2 degrees off. With
  // two points there is no ribbon yet, so it is built in full.
  if (points_.size() == 2 || std::min(degrees, 180 - degrees) > kMostDegreesOff) {
    BuildRibbon();
  } else {
    SetEdge(points_.size() - 2);  // it turns halfway towards the new step
    AddEdge();
  }
  ShowRibbon();
  if (type_ != LineType::FlatRibbon) UpdateMarkers();
}

// The ribbon ------------------------------------------------------------------------------------------

void MeshLineRenderer::BuildRibbon() {
  const Vec3 normal = plane_.Normal();
  // Takes the direction nearer to the normal used so far, or the front and back of the ribbon
  // could change places in a rebuild.
  normal_ = glm::dot(normal, normal_) < 0 ? -normal : normal;
  ribbon_->vertices.clear();
  ribbon_->indices.clear();
  ribbon_->bounds = {};
  // AddEdge works out its index from the number of vertices, so the buffer has to be empty before
  // this loop.
  for (size_t i = 0; i < points_.size(); ++i) AddEdge();
}

// At the next point, joined to the edge before.
void MeshLineRenderer::AddEdge() {
  const size_t index = ribbon_->vertices.size() / 4;
  ribbon_->vertices.resize(ribbon_->vertices.size() + 4);
  SetEdge(index);
  if (index == 0) return;
  const auto first = static_cast<uint32_t>(4 * (index - 1));
  // Two triangles join the even vertices for the front, and two join the odd ones for the back,
  // wound the opposite way.
  for (const uint32_t corner : {0, 2, 4, 2, 6, 4, 5, 3, 1, 5, 7, 3}) ribbon_->indices.push_back(first + corner);
}

// Each of its two vertices is there twice, for the front and for the back.
void MeshLineRenderer::SetEdge(size_t index) {
  const auto step = [this](size_t to) {
    return to > 0 && to < points_.size() ? engine::Normalized(points_[to] - points_[to - 1]) : Vec3(0);
  };
  // The first point has no step before it and the last has none after it; those count as zero.
  const Vec3 before = step(index), after = step(index + 1);
  // Where the stroke turns straight back the two steps cancel out, so the step before is used
  // alone.
  const Vec3 along = engine::Normalized(before == -after ? before : before + after);
  Vec3 side = engine::Normalized(glm::cross(normal_, along));
  engine::Vertex* vertices = &ribbon_->vertices[4 * index];
  // There is no side where a point is repeated or the stroke runs along the normal. It is then
  // taken from the edge before, whose two ends lie four and two vertices back.
  if (side == Vec3(0) && index > 0) side = engine::Normalized(vertices[-4].position - vertices[-2].position);
  const Vec3 normal = engine::Normalized(glm::cross(along, side));
  constexpr float kSharpest = 0.5f;                                                // beyond it a corner is cut off
  const float cosine = std::max(glm::dot(along, before), glm::dot(along, after));  // none where a point is repeated
  // Widens the edge at a corner so that the ribbon keeps its breadth on both arms. A right-angled
  // turn within the plane has a cosine of 0.707 and a width 1.41 times as large; kSharpest limits
  // this to twice the width.
  const float width = cosine > 0 ? lineSize_ / std::max(cosine, kSharpest) : lineSize_;
  // The loop leaves the pointer just past this edge, so the bounds below count back from it.
  for (const float u : {0.0f, 1.0f})
    for (const float facing : {1.0f, -1.0f})
      *vertices++ = {.position = points_[index] + side * width * (0.5f - u),
                     .normal = engine::PackDirection(normal * facing),
                     .uv = {u, static_cast<float>(index % 2)}};
  // Extend the bounds with these vertices only: checking the whole mesh for each point would be slow for a long line.
  for (int i = 1; i <= 4; ++i) ribbon_->bounds.Grow(vertices[-i].position);
}

void MeshLineRenderer::ShowRibbon() {
  mesh_->SetData({.owner = ribbon_,
                  .vertices = ribbon_->vertices,
                  .indices = ribbon_->indices,
                  .bounds = ribbon_->bounds,
                  .checked = true});
}

// The tube --------------------------------------------------------------------------------------------

// A tube begins at the second point.
void MeshLineRenderer::UpdateMarkers() {
  const Vec3 point = points_.back();
  if (points_.size() == 2) {
    startMarker_ = CreateSplineLineEndMarker(point);
    endMarker_ = CreateSplineLineEndMarker(point);
  } else if (startMarker_ && endMarker_) {
    endMarker_->SetLocalPosition(point);
    // Points are in the owner's space but LookAt is given a world position. The end marker looks
    // back at the point before it, and the start marker is turned once, towards the third point.
    endMarker_->LookAt(Owner().ToWorld(points_[points_.size() - 2]));
    if (points_.size() == 3) startMarker_->LookAt(Owner().ToWorld(point));
  }
}

SceneObject* MeshLineRenderer::CreateSplineLineEndMarker(Vec3 point) {
  engine::Template* shape = DrawMeshLineManager::Instance->GetSplineLineEndMarker(type_);
  // With no shape for this type the line goes without markers, and UpdateMarkers then leaves them
  // alone.
  if (!shape) return nullptr;
  SceneObject* marker = shape->Make(&Owner());
  marker->SetLocalPosition(point);
  marker->SetLocalScale(Vec3(lineSize_));
  if (auto* renderer = marker->GetBelow<engine::MeshRenderer>())
    renderer->SetSharedMaterial(Owner().Get<engine::MeshRenderer>()->SharedMaterial());
  return marker;
}

void MeshLineRenderer::DestroyMarkers() {
  for (SceneObject* marker : {startMarker_.Get(), endMarker_.Get()})
    if (marker) Owner().World().Destroy(marker);
}

void MeshLineRenderer::FinishLine() {
  // A second call ends here, so the tube is started only once.
  if (std::exchange(hasFinished_, true)) return;
  if (points_.size() > 1) {
    // While drawing, the ribbon may stay up to 3 degrees off the plane of its points; this last
    // build removes the difference.
    BuildRibbon();
    ShowRibbon();
  }
  Owner().Get<MeshCollider>()->SetMesh(mesh_);
  if (type_ != LineType::FlatRibbon) StartRoutine(CreateSpline());
}

engine::Routine MeshLineRenderer::CreateSpline() {
  // The width is a diameter: 0.05 gives a radius of 0.025. A negative width counts by its size.
  const engine::TubeProfile profile{
      .radius = std::abs(lineSize_) / 2, .sides = SidesOf(type_), .segmentsPerMetre = kSegmentsPerMetre};
  if (!points_.empty()) points_.erase(points_.begin());
  // The job takes the points and a copy of the profile with it, so the worker reads no member of
  // this object.
  const auto extrude = [profile, points = std::move(points_)] {
    MeshData tube = engine::SmoothTube(points, profile);
    tube.Check();
    return tube;
  };
  MeshData tube = co_await engine::StartJob(extrude);
  mesh_->SetData(std::move(tube));
  // The mesh reads the ribbon in place until it has the tube, so the ribbon is released only now.
  ribbon_ = nullptr;
  DestroyMarkers();
}

}  // namespace brindlow
