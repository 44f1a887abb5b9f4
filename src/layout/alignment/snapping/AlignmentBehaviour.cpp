/*
 * Drags a single focused model by the trigger and shows how far its free faces are from the planes
 * of its neighbours. Switching on binds the trigger and the grip. A trigger press picks the model,
 * takes its rulers and starts the base class's drag, which asks back for rays, sides and turn axis
 * and reports each face as stuck or free, so that the rulers follow. The model, its instance and
 * its rulers stay referenced after the release, because editing a dimension works on the model
 * that was grabbed last.
 */
#include "layout/alignment/snapping/AlignmentBehaviour.h"

#include "engine/data/Fields.h"
#include "layout/alignment/rulers/ModelRulerManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/LayoutActions.h"
#include "shell/ApplicationManager.h"
#include "shell/SessionState.h"

namespace brindlow {

using engine::Vec3;

COMPONENT(AlignmentBehaviour, BASE(SnappingGrabBehaviour), METHOD(OnToggleValueChanged), METHOD(BeginEditingDimension),
          METHOD(EndEditingDimension))

void AlignmentBehaviour::EnabledAlignment() {
  if (HasEvents()) return;
  ListenToTrigger([this] { StartGripping(); });
  buttons_.TakeOver(Hand(), &GestureHandler::GripPressed, [this] { StartGrabbing(); });
  // A grip that is let go during a trigger drag must not end the drag. Without a drag, the release
  // only gives back the holding flag that the grip took.
  Hand().GripReleased.Add(this, [this] {
    if (!IsDragging()) StopGripping();
  });
}

void AlignmentBehaviour::DisableAlignment() {
  StopListening();
  if (currentRulerManager_) currentRulerManager_->DisableRulers();
}

void AlignmentBehaviour::ActivateGrab(bool isTraditionalGrab) {
  AlignableObject* model = FocusedModel();
  // The model is checked first, so that a press on nothing doesn't take the holding flag.
  if (!model || !StartHolding() || isTraditionalGrab) return;
  // Set before BeginDrag, which already calls Rays and Sides.
  currentAligningObject_ = model;
  grabbedInstance_ = model->GetComponentInstance();
  grabbedInstance_->EndTransformAnimation();
  TakeRulers();
  const AlignableObject* const models[] = {model};
  const engine::SceneObject& container = grabbedInstance_->Owner();
  BeginDrag(models, {container.Position(), container.Rotation()}, glm::length(model->WorldSize()));
}

// Also hides the model's rulers for the other users, because they are out of date now.
void AlignmentBehaviour::TakeRulers() {
  // Must happen before the reference is replaced, or the rulers of the previous model would stay
  // visible.
  if (currentRulerManager_) currentRulerManager_->DisableRulers();
  currentRulerManager_ = currentAligningObject_->Owner().Get<ModelRulerManager>();
  auto* listener = SessionState::Publish(ApplicationManager::Instance().LayoutActionListener());
  if (!listener || !currentRulerManager_) return;
  for (int side = 0; side < kSideCount; ++side)
    listener->AutoDimension(grabbedInstance_->InstanceId(), side, false, Vec3(0), Vec3(0));
}

// Null makes the base class end the drag without setting the model down.
AlignedSides* AlignmentBehaviour::Sides() {
  return currentAligningObject_ ? &currentAligningObject_->GetAlignedSides() : nullptr;
}

std::optional<Vec3> AlignmentBehaviour::TurnAxis() const {
  return currentAligningObject_->Rotateable() ? std::optional(currentAligningObject_->UpAxis()) : std::nullopt;
}

void AlignmentBehaviour::OnStuckFace(int side, const SnappingHit& hit) {
  if (currentRulerManager_)
    currentRulerManager_->UpdateRayPositions(side, Vec3(0), Vec3(0), hit.object->SnappingPlane(hit.side));
}

// Within snapping distance the plane is highlighted without a ruler.
void AlignmentBehaviour::OnFreeFace(int side, const RayStruct& ray, const std::optional<SnappingHit>& hit) {
  if (!currentRulerManager_) return;
  const float snappingDistance = kSnappingDistance * LayoutScale();
  if (!hit || hit->distance == snappingDistance) return currentRulerManager_->DisableRuler(side);
  // Nearer than the snapping distance, start and end are the same point, which hides the ruler but
  // keeps the highlight.
  const Vec3 end = hit->distance > snappingDistance ? hit->point : ray.Position;
  currentRulerManager_->UpdateRayPositions(side, ray.Position, end, hit->object->SnappingPlane(hit->side));
}

void AlignmentBehaviour::OnSetDown(bool hasSnapped) {
  // The snap has moved the model after its faces were last measured. Without one, the last
  // SearchSnap still fits.
  if (hasSnapped && currentRulerManager_) currentRulerManager_->PollRays();
}

void AlignmentBehaviour::BeginEditingDimension() {
  // Ends a running drag first, because that switches tracking off again.
  StopListening();
  if (grabbedInstance_ && SessionState::Instance().IsInSession()) grabbedInstance_->SetTracking(true);
}

void AlignmentBehaviour::EndEditingDimension() {
  // From here on, neither TakeRulers nor DisableAlignment hides these rulers, until the model is
  // grabbed again.
  currentRulerManager_ = nullptr;
  if (grabbedInstance_ && SessionState::Instance().IsInSession()) grabbedInstance_->SetTracking(false);
  EnabledAlignment();
}

}  // namespace brindlow
