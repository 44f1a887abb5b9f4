#include "layout/editing/tools/MeshLineRenderer.h"

#include "engine/core/Tasks.h"
#include "engine/core/World.h"
#include "engine/render/SmoothTube.h"
#include "engine/scene/Template.h"
#include "input/gestures/GestureHandler.h"
#include "input/gestures/GestureManager.h"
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

Vec3 NormalisedOrZero(Vec3 vector) {
  const float length = glm::length(vector);
  return length > 1e-5f ? vector / length : Vec3(0);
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
  if (isOn && !hasFinished_)
    collider->SetMesh(
        std::make_shared<engine::Mesh>(Owner().Name(), MeshData::Take(ribbon_->vertices, ribbon_->indices)));
  collider->SetEnabled(isOn);
}

void MeshLineRenderer::AddPoint(Vec3 point) {
  if (hasFinished_) return;
  if (previousPoint_) {
    AddLine(*previousPoint_, point);
    if (type_ != LineType::FlatRibbon) AddSplinePoint(point);
  }
  previousPoint_ = point;
}

// The ribbon ------------------------------------------------------------------------------------------

// Across both the step and the pointing direction, so that the ribbon faces the controller.
Vec3 MeshLineRenderer::SideDirection(Vec3 step) {
  const Vec3 pointing = GestureManager::Instance->PrimaryControllerGestureHandler()->Owner().Forward();
  const Vec3 side = glm::cross(glm::inverse(Owner().Rotation()) * pointing, step);
  if (glm::dot(side, side) >= 1e-10f) lastGoodOrientation_ = side;
  return NormalisedOrZero(lastGoodOrientation_);
}

// The first step is a whole quad. Each later one adds an edge at its start, and joins it to the edge before.
void MeshLineRenderer::AddLine(Vec3 start, Vec3 end) {
  const Vec3 side = SideDirection(end - start);
  const Vec3 normal = NormalisedOrZero(glm::cross(NormalisedOrZero(end - start), side));
  const bool isFirstQuad = ribbon_->vertices.empty();
  AddVertexPair(start, side, normal);
  if (isFirstQuad) AddVertexPair(end, side, normal);
  const auto first = static_cast<uint32_t>(ribbon_->vertices.size() - 8);
  for (const uint32_t corner : {0, 2, 4, 2, 6, 4, 5, 3, 1, 5, 7, 3}) ribbon_->indices.push_back(first + corner);
  // Extend the bounds with the new vertices only: checking the whole mesh for each point would be slow for a long line.
  for (const engine::Vertex& vertex : std::span(ribbon_->vertices).last(8)) ribbon_->bounds.Grow(vertex.position);
  mesh_->SetData({.owner = ribbon_,
                  .vertices = ribbon_->vertices,
                  .indices = ribbon_->indices,
                  .bounds = ribbon_->bounds,
                  .checked = true});
}

// Adds each of the two vertices twice, for the front and for the back.
void MeshLineRenderer::AddVertexPair(Vec3 centre, Vec3 side, Vec3 normal) {
  const float v = ribbon_->vertices.size() % 8 == 0 ? 0 : 1;
  for (const float u : {0.0f, 1.0f})
    for (const float facing : {1.0f, -1.0f})
      ribbon_->vertices.push_back({.position = centre + side * lineSize_ * (0.5f - u),
                                   .normal = engine::PackDirection(normal * facing),
                                   .uv = {u, v}});
}

// The tube --------------------------------------------------------------------------------------------

void MeshLineRenderer::AddSplinePoint(Vec3 point) {
  if (splinePositions_.empty()) {
    startMarker_ = CreateSplineLineEndMarker(point);
    endMarker_ = CreateSplineLineEndMarker(point);
  } else if (startMarker_ && endMarker_) {
    endMarker_->SetLocalPosition(point);
    endMarker_->LookAt(Owner().ToWorld(splinePositions_.back()));
    if (splinePositions_.size() == 1) startMarker_->LookAt(Owner().ToWorld(point));
  }
  splinePositions_.push_back(point);
}

SceneObject* MeshLineRenderer::CreateSplineLineEndMarker(Vec3 point) {
  engine::Template* shape = DrawMeshLineManager::Instance->GetSplineLineEndMarker(type_);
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
  if (std::exchange(hasFinished_, true)) return;
  Owner().Get<MeshCollider>()->SetMesh(mesh_);
  if (type_ != LineType::FlatRibbon) StartRoutine(CreateSpline());
}

engine::Routine MeshLineRenderer::CreateSpline() {
  const engine::TubeProfile profile{
      .radius = std::abs(lineSize_) / 2, .sides = SidesOf(type_), .segmentsPerMetre = kSegmentsPerMetre};
  const auto extrude = [profile, points = std::move(splinePositions_)] {
    MeshData tube = engine::SmoothTube(points, profile);
    tube.Check();
    return tube;
  };
  MeshData tube = co_await engine::StartJob(extrude);
  mesh_->SetData(std::move(tube));
  ribbon_ = nullptr;
  DestroyMarkers();
}

}  // namespace brindlow
