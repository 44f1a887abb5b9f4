/*
 * Keeps a pointer's curve, the child objects that draw it, and its materials. InstantiatePath must
 * come first, since it adds the curve that RecalculateCurve then overwrites with each new start
 * and end. Both go through CreateMesh, which makes missing mesh objects and rebuilds the geometry.
 * Trigger events change just the stored thickness, which the next rebuild picks up.
 */
#include "input/pointer/BezierCurvePath.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/render/Material.h"
#include "input/gestures/GestureManager.h"
#include "input/pointer/BezierCurveMesh.h"

namespace brindlow {

using engine::Material;
using engine::Vec3;

COMPONENT(BezierCurvePath, FIELD(gestureManager_), FIELD(pointB_), FIELD(pointC_), FIELD(curveGranularity_),
          FIELD(material_), FIELD(transparentMaterial_), FIELD(defaultCubeThickness_))

void BezierCurvePath::OnWake() {
  // A copy, because it takes the colour of this pointer.
  if (transparentMaterial_) transparentMaterial_ = Material::Copy(*transparentMaterial_);
  if (!gestureManager_) gestureManager_ = GestureManager::Instance;
  if (gestureManager_)
    gestureManager_->PointerTriggerStateChanged.Add(this, &BezierCurvePath::GestureManagerTriggerUpdate);
}

void BezierCurvePath::InstantiatePath() {
  // A first shape, there until RecalculateCurve replaces it. Every call adds another curve, while
  // RecalculateCurve moves the first one.
  curveDatas_.push_back({{{0, 0, 0}, {0, 0, 20}, {0, 0, 30}, {10, 0, 40}}});
  CreateMesh();
}

void BezierCurvePath::RecalculateCurve(Vec3 start, Vec3 forward, Vec3 end) {
  const float length = glm::distance(start, end);
  // Without length there is no direction to build a tube along, so the meshes are hidden and their
  // old geometry stays.
  hasLength_ = length > 1e-5f;
  ShowCurves();
  if (!hasLength_) return;
  curveSegmentLength_ = length / static_cast<float>(segmentCount_);
  // With the default fractions and a distance of 5, the control points lie 1 and 2 along forward,
  // and a segment is 0.5 long.
  curveDatas_[0] = {{start, start + forward * (length * pointB_), start + forward * (length * pointC_), end}};
  CreateMesh();
}

void BezierCurvePath::CreateMesh() {
  for (size_t i = 0; i < curveDatas_.size(); ++i) {
    // Meshes are made on first need and used again afterwards, so curve i belongs to mesh i.
    if (i == curveMeshes_.size()) {
      engine::SceneObject* curve = engine::World::Get().Create(fmt::format("Curve{}", i), &Owner());
      curveMeshes_.emplace_back(curve->Add<BezierCurveMesh>());
      curveMeshes_[i]->SetSharedMaterial(useTransparentMaterial_ ? transparentMaterial_ : material_);
    }
    curveMeshes_[i]->CreateMesh(curveDatas_[i], curveSegmentLength_, curveGranularity_,
                                GetPathThicknessForControllerCurve(attachedControllerPriority_));
  }
}

void BezierCurvePath::SetPointerVisibility(bool isVisible) {
  isVisible_ = isVisible;
  ShowCurves();
}

void BezierCurvePath::ShowCurves() {
  // Both conditions must hold: turning the pointer on does not show a curve without length, and a
  // new length does not show a pointer that is off.
  for (const engine::Ref<BezierCurveMesh>& mesh : curveMeshes_)
    if (mesh) mesh->Owner().SetActive(isVisible_ && hasLength_);
}

void BezierCurvePath::SetPointerMat(std::shared_ptr<Material> material) {
  material_ = std::move(material);
  MatchTransparentMaterial();
  SetUseTransparentMaterial(useTransparentMaterial_);  // applies the material to the meshes
}

void BezierCurvePath::SetUseTransparentMaterial(bool isTransparent) {
  if (isTransparent) MatchTransparentMaterial();
  useTransparentMaterial_ = isTransparent;
  for (const engine::Ref<BezierCurveMesh>& mesh : curveMeshes_)
    if (mesh) mesh->SetSharedMaterial(isTransparent ? transparentMaterial_ : material_);
}

void BezierCurvePath::MatchTransparentMaterial() {
  if (!material_ || !transparentMaterial_) return;
  // Takes the colour of the opaque material but keeps the transparent one's own alpha, or the line
  // would lose its transparency.
  engine::Color color = material_->MainColor();
  color.a = transparentMaterial_->MainColor().a;
  transparentMaterial_->SetMainColor(color);
}

float BezierCurvePath::GetPathThicknessForControllerCurve(ControllerPriority priority) const {
  return priority == ControllerPriority::Primary ? primaryControllerCurrentCubeThickness_
                                                 : secondaryControllerCurrentCubeThickness_;
}

void BezierCurvePath::GestureManagerTriggerUpdate(bool isPressed, ControllerPriority priority) {
  float& thickness = priority == ControllerPriority::Primary ? primaryControllerCurrentCubeThickness_
                                                             : secondaryControllerCurrentCubeThickness_;
  // Both controllers' thicknesses are tracked, whichever one this path is attached to. With the
  // default of 0.002 a pressed trigger gives 0.004.
  thickness = isPressed ? 2 * defaultCubeThickness_ : defaultCubeThickness_;
}

}  // namespace brindlow
