/*
 * Keeps up to one ruler per side of a model's box and decides which are visible. Distances arrive
 * in two ways: PollRays casts the rays itself, once per call, while UpdateRayPositions takes ends
 * found elsewhere and also lights up the plane that was met. Both end in ShowRuler or HideRuler,
 * which reuse the rulers, so hiding one does not destroy it. Initialize supplies the instance id
 * that new rulers are given.
 */
#include "layout/alignment/rulers/ModelRulerManager.h"

#include "engine/core/World.h"
#include "engine/math/Math.h"
#include "engine/render/Renderable.h"
#include "engine/scene/Template.h"
#include "inspection/measuring/MeasurementBehaviour.h"
#include "layout/alignment/rulers/AlignmentDistanceBehaviour.h"
#include "layout/alignment/rulers/AlignmentDistanceRuler.h"
#include "layout/alignment/snapping/AlignmentSnappingManager.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/undo/UndoManager.h"

namespace brindlow {

using engine::Vec3;

namespace {

constexpr float kRounding = 1e-5f;  // so that a gap of exactly the minimum or maximum distance is shown

bool IsSide(int index) {
  return index >= 0 && index < kSideCount;
}

}  // namespace

void ModelRulerManager::SetAlignableObjectReference(AlignableObject* object) {
  aligningObject_ = object;
}

void ModelRulerManager::Initialize() {
  // Inactive parents are searched too, so a model that is still hidden finds its component.
  // Without one, nothing is registered.
  const auto* component = Owner().GetInParents<ComponentInstance>(engine::Reach::InactiveToo);
  if (!component) return;
  instanceId_ = component->InstanceId();
  if (MeasurementBehaviour::Instance) MeasurementBehaviour::Instance->AddModelRulerManager(instanceId_, this);
  for (AlignmentDistanceRuler* ruler : rulers_)
    if (ruler) ruler->SetInstance(instanceId_);
}

void ModelRulerManager::UpdateRayPositions(int rayIndex, Vec3 start, Vec3 end, engine::SceneObject* alignmentSurface) {
  // An infinite or undefined distance leaves the side as it was.
  if (!IsSide(rayIndex) || !std::isfinite(glm::distance(start, end))) return;
  // Touching faces have no gap to draw, but their plane is still shown below.
  engine::AreEqual(start, end) ? HideRuler(rayIndex) : ShowRuler(rayIndex, start, end);
  // The old plane is switched off while it is still referenced; after the assignment nothing here
  // could reach it, and it would stay visible.
  if (alignmentSurfaces_[rayIndex] != alignmentSurface) RenderAlignmentSide(rayIndex, false);
  alignmentSurfaces_[rayIndex] = alignmentSurface;
  RenderAlignmentSide(rayIndex, true);
}

void ModelRulerManager::DisableRuler(int rayIndex) {
  if (!IsSide(rayIndex)) return;
  HideRuler(rayIndex);
  RenderAlignmentSide(rayIndex, false);
  alignmentSurfaces_[rayIndex] = nullptr;
}

// Only the rulers go; the planes lit by UpdateRayPositions are left to DisableRuler.
void ModelRulerManager::DisableRulers() {
  for (int side = 0; side < kSideCount; ++side) HideRuler(side);
}

void ModelRulerManager::RenderAlignmentSide(int index, bool state) {
  if (const engine::SceneObject* plane = alignmentSurfaces_[index]) plane->Get<engine::Renderable>()->SetEnabled(state);
}

void ModelRulerManager::PollRays() {
  if (!aligningObject_) return;
  AlignmentSnappingManager& planes = *AlignmentSnappingManager::Instance;
  const float scale = BaseComponentManager::Instance->WorldScale();
  const FaceRays rays = aligningObject_->GetRays();
  // The planes are enabled for this model just for the casts below, and disabled again afterwards.
  planes.EnableAlignment(*aligningObject_);
  for (int side = 0; side < kSideCount; ++side) {
    // The limits are in metres of the layout and hits are in world units, hence the scale: at 0.5,
    // a gap of 2 metres is hit at distance 1. A side with no hit, or one nearer than the minimum,
    // loses its ruler.
    const auto hit = planes.CastRay(rays[side], (MaxDistanceRulerDistance + kRounding) * scale);
    if (hit && hit->distance >= (MinDistanceRulerDistance - kRounding) * scale)
      ShowRuler(side, rays[side].Position, hit->point);
    else
      HideRuler(side);
  }
  planes.DisableAlignment();
}

void ModelRulerManager::ShowRuler(int index, Vec3 start, Vec3 end) {
  if (!AlignmentDistanceBehaviour::Instance) return;
  engine::Ref<engine::SceneObject>& holder = alignmentDistanceRulersHolder_;
  // The holder is made with the first ruler, and the undo handler is added along with it, so it is
  // not added again for each side.
  if (!holder) {
    holder = Owner().World().Create("AlignmentDistanceRulersHolder", &Owner());
    UndoManager::Instance().OnCompleteHandlingActions.Add(this, &ModelRulerManager::MeasureAgain);
  }
  engine::Ref<AlignmentDistanceRuler>& ruler = rulers_[index];
  if (!ruler) {
    ruler = AlignmentDistanceBehaviour::Instance->RulerTemplate().Make(holder)->Get<AlignmentDistanceRuler>();
    // The side's index doubles as the direction's value, so the two enumerations must keep the
    // same order.
    ruler->SetRulerAlignmentDirection(static_cast<AlignmentDirection>(index));
    ruler->SetAttachedModel(Owner().Parent());
    ruler->SetInstance(instanceId_);
  }
  ruler->SetRulerPositions(start, end);
  ruler->EnableRuler();
}

// What undo moved may be the model or its neighbour.
void ModelRulerManager::MeasureAgain() {
  // Measuring again only when a ruler is visible keeps an undo from bringing up rulers that the
  // user has put away.
  const auto isShown = [](const AlignmentDistanceRuler* ruler) { return ruler && ruler->GetVisibility(); };
  if (std::ranges::any_of(rulers_, isShown)) PollRays();
}

void ModelRulerManager::HideRuler(int index) {
  if (rulers_[index]) rulers_[index]->DisableRuler();
}

}  // namespace brindlow
