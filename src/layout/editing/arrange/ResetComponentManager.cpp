/*
 * Resets the picked component on a trigger press, according to the mode: rotation, position or
 * both. Parts of a scenery are reset at once, while other movable components first wait in a
 * routine for their CAD model, whose axis rotation defines upright. Both paths skip a component
 * that needs no change, and otherwise open a MoveRecorder before the pose changes and commit it
 * afterwards.
 */
#include "layout/editing/arrange/ResetComponentManager.h"

#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/ComponentPicker.h"
#include "layoutmodel/components/SceneUpdates.h"
#include "layoutmodel/library/LibraryManager.h"
#include "layoutmodel/package/LayoutComponent.h"
#include "layoutmodel/undo/MoveRecorder.h"
#include "manipulation/Pointer.h"

namespace brindlow {

COMPONENT(ResetComponentManager)

namespace {

// The absolute dot product of two unit quaternions is 1 for equal rotations, also when their signs
// differ. A tilt of one degree gives cos(0.5°), about 0.99996, and so counts as tilted.
constexpr float APPROX_ONE = 0.9999999f;

bool IsMovable(const ComponentInstance& component) {
  // No record means nothing forbids the move.
  const LayoutComponent* record = component.LinkedLayoutData();
  return !record || record->Type == LayoutComponent::ComponentType::Movable;
}

void Finish(ComponentInstance& component, MoveRecorder& recorder) {
  recorder.Commit();
  SceneUpdates::MeshesMoved(component.Owner());
  SceneUpdates::RenderMinimap();
}

}  // namespace

void ResetComponentManager::OnStart() {
  LayoutBehaviour::Instance->SetTool(InteractionMode::Reorient, this);
}

void ResetComponentManager::SetToListenForGesture() {
  NoLongerListenForGesture();
  Pointer::Hand()->TriggerPressed.Add(this, &ResetComponentManager::ReorientComponent);
}

void ResetComponentManager::NoLongerListenForGesture() {
  if (Pointer::Hand()) Pointer::Hand()->TriggerPressed.RemoveAll(this);
}

void ResetComponentManager::ReorientComponent() {
  const PickedComponent picked = ComponentPicker::UnderRay(Pointer::Ray());
  if (!picked.Instance) return;
  if (picked.Scenery)
    ResetSceneryPart(*picked.Instance);
  else if (IsMovable(*picked.Original))
    StartRoutine(ResetWhenModelIsKnown(picked.Original));
}

// Compares just what the mode would change: in ResetPosition a turned component that stands in its
// loaded place does not differ.
bool ResetComponentManager::DiffersFromLoadedPose(const ComponentInstance& component) const {
  const engine::Pose pose = component.LayoutPose();
  return (Turns() && !engine::AreEqual(pose.rotation, component.OriginalRotation())) ||
         (Moves() && !engine::AreEqual(pose.position, component.OriginalPosition()));
}

void ResetComponentManager::ResetSceneryPart(ComponentInstance& part) const {
  if (!DiffersFromLoadedPose(part)) return;
  MoveRecorder recorder(part);
  if (!Moves())
    part.ResetSceneryRotation(false);
  else if (!Turns())
    part.ResetSceneryPosition();
  else
    part.ResetSceneryPositionAndRotation();
  Finish(part, recorder);
}

engine::Routine ResetComponentManager::ResetWhenModelIsKnown(engine::Ref<ComponentInstance> component) {
  std::shared_ptr<CADFile> model;
  // An empty id skips the request, and the reset goes on without a model.
  if (const engine::Guid id = component->ModelId(); id != engine::Guid())
    model = co_await LibraryManager::Instance->GetCADFileFromGUIDAsync(id);
  // The wait may span many frames. The component may have been destroyed, locked or grabbed since,
  // so everything is checked again.
  if (component && IsMovable(*component) && !component->HasActiveGrabs()) ResetComponent(*component, model.get());
}

void ResetComponentManager::ResetComponent(ComponentInstance& component, const CADFile* model) const {
  const engine::Pose pose = component.LayoutPose();
  // Without a model there is no upright to compare with, and the loaded rotation decides alone.
  const bool isTilted = model && Turns() && std::abs(glm::dot(pose.rotation, model->AxisRotation())) < APPROX_ONE;
  if (!isTilted && !DiffersFromLoadedPose(component)) return;

  MoveRecorder recorder(component);
  if (Moves()) {
    Turns() ? component.ResetOriginalPositionRotation() : component.ResetPosition();
  } else if (model) {
    // Rotation-only mode takes the model's upright rotation instead of the loaded one, and keeps
    // the position.
    component.SetLocalPose({pose.position, model->AxisRotation()});
    component.UpdateTransform();
  } else {
    component.ResetRotation();
  }
  if (LayoutComponent* record = component.LinkedLayoutData(); record && model)
    record->Status = LayoutComponent::ComponentStatus::Moved;
  Finish(component, recorder);
}

}  // namespace brindlow
