/*
 * Shows the tether sphere of the current step and lets an author drag it along the pointer's ray.
 * One flag says whether the step has a sphere and another hides it for a time; ShowSphere combines
 * them for the sphere and its line. Loading a step reads the stored position, and unloading writes
 * it back. While the trigger is held, the update grabs or moves the sphere, and ReleaseTether ends
 * the drag.
 */
#include "guides/objects/TetherSphere.h"

#include <algorithm>

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesManager.h"
#include "guides/model/StepTracker.h"
#include "guides/objects/TetherLineBehaviour.h"
#include "guides/ui/GuidesUI.h"
#include "guides/ui/StepPanel.h"
#include "input/gestures/GestureHandler.h"
#include "input/gestures/GestureManager.h"
#include "input/pointer/GazeManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "manipulation/Pointer.h"

using namespace engine;

namespace brindlow {

COMPONENT(TetherSphere, FIELD(tetherLine_).Required(), FIELD(tetherSphere_).Required(), FIELD(tetherPoint_).Required(),
          FIELD(speedOfTetherMovement_))

namespace {

bool IsAuthorMode() {
  return GuidesManager::Instance->IsAuthorMode();
}

}  // namespace

void TetherSphere::OnWake() {
  // A second instance destroys itself and leaves the first in charge.
  if (Instance) return World::Get().Destroy(this);
  Instance = this;
}

void TetherSphere::OnStart() {
  StepTracker::Instance->StartMonitoring(this);
  // Without a GestureManager the trigger flag stays false, so the sphere can be shown but not
  // dragged.
  if (GestureManager* gestures = GestureManager::Instance)
    gestures->PrimaryControllerGestureHandler()->TriggerStateChanged.Add(this,
                                                                         &TetherSphere::GestureManagerTriggerUpdate);
  SetTetherSphereActiveState(false);
}

// Steps -----------------------------------------------------------------------------------------------

void TetherSphere::LoadAStep(Guid stepId) {
  const Vec3 stored = GuidesManager::Instance->DataManager().GetTetherPosition(stepId);
  tetherSphere_->SetPosition(stored);
  // The zero vector is the stored sign for a step that has no tether.
  SetTetherSphereActiveState(!AreEqual(stored, Vec3(0)));
}

void TetherSphere::UnloadAStep(Guid) {
  ReleaseTether();
  // The position is stored under the tracker's current step, not under the parameter, so this must
  // run before the tracker moves on.
  if (hasBeenPositioned_) SaveStepTetherPosition();
}

void TetherSphere::SaveStepTetherPosition() {
  if (!IsAuthorMode()) return;
  GuidesManager::Instance->DataManager().SetTetherPosition(StepTracker::Instance->CurrentStep(),
                                                           hasBeenPositioned_ ? tetherSphere_->Position() : Vec3(0));
}

void TetherSphere::GenerateTether() {
  const SceneObject& head = Camera::Main()->Owner();
  // Nothing is stored yet; that happens when the step is unloaded or SaveStepTetherPosition is
  // called.
  tetherSphere_->SetPosition(head.Position() + head.Forward());
  SetTetherSphereActiveState(true);
}

void TetherSphere::ResetTether() {
  // The order matters: switching off clears hasBeenPositioned_, which makes the save write the
  // zero vector.
  SetTetherSphereActiveState(false);
  SaveStepTetherPosition();
}

// Showing ---------------------------------------------------------------------------------------------

void TetherSphere::SetTetherSphereActiveState(bool isActive) {
  hasBeenPositioned_ = isActive;
  ShowSphere();
  // An author is offered one of the two buttons at a time, and other users neither.
  GuidesUI::StepPanel()->SetResetTetherButtonActive(IsAuthorMode() && isActive);
  GuidesUI::StepPanel()->SetGenerateTetherButtonActive(IsAuthorMode() && !isActive);
}

void TetherSphere::SetSuspended(bool isSuspended) {
  isSuspended_ = isSuspended;
  ShowSphere();
}

void TetherSphere::ShowSphere() {
  const bool isShown = hasBeenPositioned_ && !isSuspended_;
  tetherSphere_->SetActive(isShown);
  tetherLine_->Owner().SetActive(isShown);
  // Hiding the sphere in the middle of a drag would otherwise leave navigation switched off.
  if (!isShown) ReleaseTether();
}

// Dragging --------------------------------------------------------------------------------------------

void TetherSphere::OnUpdate() {
  if (!tetherSphere_->IsActive() || !IsAuthorMode() || !pointerTriggerHeld_) return ReleaseTether();
  // The hit is tested only for the grab, so a held sphere keeps following when the ray no longer
  // meets it.
  if (!isHolding_ && Pointer::Ray()->IsHit() && Pointer::Ray()->Hit().object->Tag() == TETHER_TAG) GrabTether();
  if (isHolding_) MoveGrabbedTether();
}

void TetherSphere::GrabTether() {
  isHolding_ = true;
  tetherDistance_ = glm::distance(Pointer::Ray()->Origin(), tetherSphere_->Position());
  GestureManager::Instance->SetNavigationEnabled(false);  // the thumbstick pushes and pulls the sphere
}

void TetherSphere::MoveGrabbedTether() {
  tetherSphere_->SetPosition(Pointer::Ray()->RayOriginPosition() +
                             Pointer::Ray()->RayOriginForward() * tetherDistance_);
  // The new distance shows on the next update. At a speed of 60 a full push takes 2 metres to
  // about 2.017, and a pull stops at 0, so the sphere never goes behind the origin.
  const float push = GestureManager::Instance->PrimaryControllerGestureHandler()->TouchPadValue().y;
  tetherDistance_ = std::max(tetherDistance_ + push / static_cast<float>(speedOfTetherMovement_), 0.0f);
}

void TetherSphere::ReleaseTether() {
  // Navigation is given back only if this sphere had taken it, so repeated calls do not switch on
  // what something else has switched off.
  if (std::exchange(isHolding_, false) && GestureManager::Instance)
    GestureManager::Instance->SetNavigationEnabled(true);
}

}  // namespace brindlow
