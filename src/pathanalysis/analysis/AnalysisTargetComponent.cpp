/*
 * Makes a component instance a target of the CMA: where it stands at the start becomes its end
 * pose, marked by a ghost, and the user moves it away and back again. The main target listens for
 * grabs and leads the other members of its group, passing placement, ghost and outline changes on
 * to them. A release starts a check at the end of the frame, which snaps the target to its ghost
 * if it is close enough. What is allowed and shown depends on the manager's current state. Leaving
 * the mode or losing target status undoes the changes to the component.
 */
#include "pathanalysis/analysis/AnalysisTargetComponent.h"

#include <algorithm>

#include "engine/core/Living.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/math/Math.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/SceneUpdates.h"
#include "pathanalysis/analysis/ComponentManipulationAnalysisManager.h"
#include "pathanalysis/analysis/PathAnalysisTargetDetailsRow.h"
#include "pathanalysis/recording/PathAnalysisTransformTracker.h"
#include "pathanalysis/setup/SetUpComponent.h"
#include "shell/TrueOrFalse.h"
#include "ui/ghosts/GhostVisuals.h"

namespace brindlow {

using engine::Vec3;
using enum CMAState;

void AnalysisTargetComponent::BaseInitialise(ComponentManipulationAnalysisManager& manager,
                                             ComponentInstance& component) {
  manager_ = &manager;
  component_ = &component;
  manager.InCMAModeStatusChanged.Add(this, [this](bool isInMode) {
    if (!isInMode) Deinitialise();
  });
  // The type is saved before SetIsCurrentTarget can change it to Movable, so that it can be put
  // back later.
  if (const LayoutComponent* record = component.Original().LinkedLayoutData()) previousType_ = record->Type;
  manager.BorrowedTargets().Borrow(component);
  end_ = PresentPose();
  // Kept as the owner reports them, so that later comparisons use values read in the same way. One
  // and the same turn can be written as -10 or 350 degrees, which differ as plain numbers.
  endAsRead_ = {Owner().Position(), Owner().Angles()};
  ghost_ = SetUpComponent::MakeGhost(component, "CMA");
  UpdateGhostVisualsActiveState();
}

void AnalysisTargetComponent::Initialise(ComponentManipulationAnalysisManager& manager, ComponentInstance& component) {
  // Only the main target subscribes to tracking changes and collects the group. Members go through
  // InitialiseAsMainTargetGroupedSibling instead, so they do not look for siblings of their own.
  BaseInitialise(manager, component);
  BaseComponentManager::Instance->ComponentInstanceIsTrackingStateChanged.Add(
      this, &AnalysisTargetComponent::OnTrackingStateChanged);
  for (ComponentInstance* member : SetUpComponent::OtherGroupMembers(component)) {
    siblings_.emplace_back(member->Owner().Add<AnalysisTargetComponent>());
    siblings_.back()->InitialiseAsMainTargetGroupedSibling(manager, *member, *this);
  }
}

void AnalysisTargetComponent::InitialiseAsMainTargetGroupedSibling(ComponentManipulationAnalysisManager& manager,
                                                                   ComponentInstance& component,
                                                                   AnalysisTargetComponent& master) {
  // Set before BaseInitialise, which already refreshes the ghost and may ask whether this is the
  // main target.
  master_ = &master;
  BaseInitialise(manager, component);
}

// The handlers are removed first, so that no event arrives while the target is being taken down.
// SetIsCurrentTarget(false) then restores the component and takes the siblings down too.
void AnalysisTargetComponent::Deinitialise() {
  if (BaseComponentManager::Instance)
    BaseComponentManager::Instance->ComponentInstanceIsTrackingStateChanged.RemoveAll(this);
  if (manager_) manager_->InCMAModeStatusChanged.RemoveAll(this);
  if (manager_ && component_) SetIsCurrentTarget(false);
  if (row_) row_->Owner().SetActive(false);
  engine::World::Get().Destroy(this);
}

// Ghost and row live on objects of their own and would stay behind if they were not destroyed
// here.
void AnalysisTargetComponent::OnDestroy() {
  if (ghost_) engine::World::Get().Destroy(&ghost_->Owner());
  if (row_) engine::World::Get().Destroy(&row_->Owner());
}

std::vector<AnalysisTargetComponent*> AnalysisTargetComponent::Siblings() const {
  return engine::Living(siblings_);
}

std::string AnalysisTargetComponent::Name() const {
  return SetUpComponent::Name(*component_);
}

PathAnalysisTargetDetailsRow* AnalysisTargetComponent::LinkedDisplayRow() const {
  return row_;
}

void AnalysisTargetComponent::SetLinkedDisplayRowEntry(PathAnalysisTargetDetailsRow* row) {
  row_ = row;
}

void AnalysisTargetComponent::SetLinkedPathAnalysisTransformTracker(PathAnalysisTransformTracker* tracker) {
  // Setting the same tracker again does nothing, so a tracker may call back from its own setter
  // without an endless loop.
  if (tracker_.Get() == tracker) return;
  tracker_ = tracker;
  if (tracker) tracker->SetLinkedCMATargetComponent(this);
}

// Being a target ----------------------------------------------------------------------------------

void AnalysisTargetComponent::SetIsCurrentTarget(bool isCurrent) {
  engine::Log::Warning("{} SetIsCurrentTarget = {}", Owner().Name(), TrueOrFalse(isCurrent));
  isCurrentTarget_ = isCurrent;
  if (!isCurrent) {
    // Each sibling restores its own component as it goes. They are created only in Initialise, so
    // making this the current target again does not bring them back.
    for (AnalysisTargetComponent* sibling : Siblings()) sibling->Deinitialise();
    siblings_.clear();
  }
  // The layout record is Movable only while this is a target, and gets its saved type back
  // afterwards.
  if (LayoutComponent* record = component_->Original().LinkedLayoutData())
    record->Type = IsCurrentTarget() ? LayoutComponent::ComponentType::Movable : previousType_;
  if (IsCurrentTarget()) {
    component_->HideBoundingBox();
  } else {
    manager_->BorrowedTargets().Return(*component_);
    SetUpComponent::SetOutlineColour(*component_, manager_->TargetOutlineColor);
  }
  UpdateGhostVisualsActiveState();
  UpdateOutlineEffect();
}

// Siblings cannot be grabbed themselves. The main target is locked once the manipulation is
// complete and while the options await confirmation.
bool AnalysisTargetComponent::CanBeGrabbed() const {
  const CMAState state = manager_->CurrentCMAState();
  return IsMasterComponent() && isCurrentTarget_ && state != ManipulationSuccessfullyComplete &&
         state != WaitingForPathAnalysisOptionsConfirmation;
}

void AnalysisTargetComponent::SetCMAState(CMAState state) {
  const CMAState previous = std::exchange(state_, state);
  if (previous == state) return;
  // The outline tells moved from unmoved only while the start position is being set, so its normal
  // colour returns on leaving that state.
  if (previous == SetStartPosition) SetUpComponent::SetOutlineColour(*component_, manager_->TargetOutlineColor);
  if (state == SetStartPosition) ShowMovedOutline();
  if (row_) row_->SetCMAState(state);
}

// Poses -------------------------------------------------------------------------------------------

bool AnalysisTargetComponent::IsAtEndPosition() const {
  return engine::AreEqual(Owner().Position(), endAsRead_.position);
}

bool AnalysisTargetComponent::IsAtEndRotation() const {
  return engine::AreEqual(Owner().Angles(), endAsRead_.degrees);
}

void AnalysisTargetComponent::CaptureAnalysisStartValues() {
  // Each sibling keeps a start pose of its own. The recursion ends there, since siblings have none
  // themselves.
  start_ = PresentPose();
  for (AnalysisTargetComponent* sibling : Siblings()) sibling->CaptureAnalysisStartValues();
}

// Without a captured start the component stays where it is, but the display is still refreshed.
// The start pose is kept unless clearing is asked for, so the target can be reset repeatedly.
void AnalysisTargetComponent::SetToStart(bool clearStartValues) {
  if (start_)
    Place(*start_);
  else
    engine::Log::Warning("ResetToStart called on {}, but no start values captured", Owner().Name());
  if (clearStartValues) start_.reset();
  UpdateMovedStatus();
  UpdateGhostVisualsActiveState();
  for (AnalysisTargetComponent* sibling : Siblings()) sibling->SetToStart(clearStartValues);
}

void AnalysisTargetComponent::SetToEnd() {
  SetUpComponent::Release(*component_);
  if (!IsAtEndPosition() || !IsAtEndRotation()) Place(end_);  // don't mark a component as moved that never left
  // Read back after placing, because the rotation may be reported in other angles than before, and
  // IsAtEndRotation would then fail at the right pose.
  endAsRead_ = {Owner().Position(), Owner().Angles()};
  UpdateMovedStatus();
  UpdateGhostVisualsActiveState();
  for (AnalysisTargetComponent* sibling : Siblings()) sibling->SetToEnd();
}

// Moves this component alone, unlike SetToStart and SetToEnd, which take the siblings along.
void AnalysisTargetComponent::SetPositionAndRotation(Vec3 position, Vec3 rotationDegrees) {
  Place({position, engine::FromAngles(rotationDegrees)});
  UpdateMovedStatus();
  UpdateGhostVisualsActiveState();
}

void AnalysisTargetComponent::Place(const engine::Pose& pose) {
  SetUpComponent::Release(*component_);
  SetUpComponent::Move(*component_, pose);
  SceneUpdates::MeshesMoved(Owner());
}

// Grabs -------------------------------------------------------------------------------------------

// The event for a grabbed swap alternative names the original component.
void AnalysisTargetComponent::OnTrackingStateChanged(ComponentInstance* component, bool isTracking) {
  if (component == &component_->Original()) SetIsBeingManipulated(isTracking);
}

void AnalysisTargetComponent::SetIsBeingManipulated(bool isManipulated) {
  isBeingManipulated_ = isManipulated;
  UpdateMovedStatus();
  UpdateGhostVisualsActiveState();
  // Only a release can lead to a snap, so no check is started when a grab begins.
  if (!isManipulated && Owner().IsActiveInHierarchy()) StartRoutine(CheckSnap());
}

// Waits for the end of the frame. The grab has then set the component down, possibly on the layout's own snap ghost.
engine::Routine AnalysisTargetComponent::CheckSnap() {
  co_await engine::EndOfFrame();
  // Read after the wait, because the state or the target may have changed before the frame ended.
  const CMAState state = manager_->CurrentCMAState();
  if (!isCurrentTarget_ || (state != ManipulatingComponent && state != SetStartPosition)) co_return;
  // Snapping is limited to the manipulation itself. While the start is being set, the component
  // may be put down next to its ghost without being pulled back.
  if (state == ManipulatingComponent && (IsAtEndPositionAndRotation() || WithinTargetGhostBounds())) {
    SnapToGhost();
  } else {
    // The refresh in SetIsBeingManipulated ran before the component was finally set down, so it is
    // repeated with the settled pose.
    UpdateMovedStatus();
    UpdateGhostVisualsActiveState();
  }
}

bool AnalysisTargetComponent::WithinTargetGhostBounds() {
  if (!ghost_) return false;
  // The ghost's colliders are on for this one query only; otherwise they could get in the way of
  // other physics.
  ghost_->SetAllCollidersActiveState(true);
  // The box is given by half its size: bounds of 2 at scale 1.5 give 2 * 0.75 = 1.5 to each side
  // of the centre. Only the x scale is used, so the scale must be uniform.
  const std::vector<engine::Collider*> touched = engine::Physics::OverlapBox(
      component_->WorldCentre(), component_->Bounds() * (Owner().WorldScale().x / 2), Owner().Rotation());
  const bool touchesGhost = std::ranges::any_of(
      touched, [this](const engine::Collider* collider) { return collider->Owner().IsSelfOrBelow(&ghost_->Owner()); });
  ghost_->SetAllCollidersActiveState(false);
  // Touching the ghost is enough unless rotation is required. In that case the difference from the
  // end rotation must also be below kSnapDegrees.
  return touchesGhost &&
         (!RotationIsRequired() || engine::AngleBetween(Owner().Rotation(), end_.rotation) < kSnapDegrees);
}

void AnalysisTargetComponent::SnapToGhost() {
  SetToEnd();
  // SetToEnd has already moved the siblings. Going through them again also removes their trackers.
  for (AnalysisTargetComponent* sibling : Siblings()) sibling->SnapToGhost();
  if (tracker_) tracker_->Remove();
}

// What is shown -------------------------------------------------------------------------------------

void AnalysisTargetComponent::UpdateMovedStatus() {
  // Sent on each refresh, even if the component is still at its end pose, so the call alone does
  // not prove a move.
  manager_->NotifyAnalysisTargetHasMoved(this);
  if (state_ == SetStartPosition) ShowMovedOutline();
  if (row_) row_->UpdateMovedStatus(IsAtEndPositionAndRotation());
}

void AnalysisTargetComponent::ShowMovedOutline() {
  SetUpComponent::SetOutlineColour(*component_, IsAtEndPositionAndRotation() ? manager_->TargetOutlineUnmovedColor
                                                                             : manager_->TargetOutlineMovedColor);
}

void AnalysisTargetComponent::UpdateOutlineEffect() {
  if (IsCurrentTarget())
    SetUpComponent::ShowOutline(*component_, manager_->TargetOutlineColor, manager_->TargetOutlineWidth);
  else
    SetUpComponent::HideOutline(*component_);
  for (AnalysisTargetComponent* sibling : Siblings()) sibling->UpdateOutlineEffect();
}

void AnalysisTargetComponent::UpdateGhostVisualsActiveState() {
  if (!ghost_) return;  // the layout is being closed
  const bool isSettingStart = manager_->CurrentCMAState() == SetStartPosition;
  // At the end pose the ghost is normally hidden, as it would coincide with the component. While
  // the start is being set it appears as soon as the component is grabbed, even before it has left
  // that pose.
  const bool isShown = IsCurrentTarget() && (!IsAtEndPositionAndRotation() || (isSettingStart && IsBeingManipulated()));
  ghost_->Owner().SetActive(isShown);
  if (isShown) {
    ghost_->EnableVisuals(Owner(), ghost_->Owner());
    // Comes after EnableVisuals, and leaves the line to the main target outside the start setting.
    if (isSettingStart || !IsMasterComponent()) ghost_->DisableLine();
  } else {
    ghost_->DisableVisuals();
  }
  for (AnalysisTargetComponent* sibling : Siblings()) sibling->UpdateGhostVisualsActiveState();
}

}  // namespace brindlow
