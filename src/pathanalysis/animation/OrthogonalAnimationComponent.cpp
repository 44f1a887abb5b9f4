/*
 * Drives one component, and through Group the rest of its group, from a start to an end held in
 * layout coordinates. During the set-up run_ collects start, end and time, and FinishSetup copies
 * it to editValues_, from which a dropped edit is restored. In playback Animate adds up
 * timeElapsed_, PositionNow turns it into a point on the line, and MoveTo puts the component
 * there. Each placement is noted in placed_, so that FollowMoves can tell a move by somebody else
 * from its own and shift the line along. The speed ghost uses the same timeElapsed_ while the
 * set-up shows the run.
 */
#include "pathanalysis/animation/OrthogonalAnimationComponent.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/core/World.h"
#include "engine/math/Math.h"
#include "engine/render/LineRenderer.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/SceneUpdates.h"
#include "pathanalysis/animation/OrthogonalAnimationManager.h"
#include "pathanalysis/setup/SetUpComponent.h"
#include "scenes/minimap/MinimapManager.h"
#include "ui/ghosts/GhostVisuals.h"

namespace brindlow {

using engine::Vec3;
using engine::World;

namespace {

constexpr engine::Color kOutlineColour{0, 1, 1, 1};
constexpr float kOutlineWidth = 5;

}  // namespace

void OrthogonalAnimationComponent::Initialise(OrthogonalAnimationManager& manager, ComponentInstance& linkedComponent,
                                              engine::SceneObject& speedGhost) {
  BaseInitialise(manager, linkedComponent, speedGhost);
  EstablishGroupSiblings();
}

// The part of the initialisation that siblings share. They don't go through Initialise, because
// each would then add siblings for the other members of the group again.
void OrthogonalAnimationComponent::BaseInitialise(OrthogonalAnimationManager& manager,
                                                  ComponentInstance& linkedComponent, engine::SceneObject& speedGhost) {
  manager_ = &manager;
  componentInstance_ = &linkedComponent;
  ghostSpeedTransform_ = &speedGhost;
  placed_ = linkedComponent.LayoutPose();
  BaseComponentManager::Instance->ComponentInstanceIsTrackingStateChanged.Add(
      this, &OrthogonalAnimationComponent::OnComponentInstanceIsTrackingStateChanged);
}

void OrthogonalAnimationComponent::EstablishGroupSiblings() {
  for (ComponentInstance* member : SetUpComponent::OtherGroupMembers(*componentInstance_)) {
    auto* sibling = member->Owner().Add<OrthogonalAnimationComponent>();
    sibling->BaseInitialise(*manager_, *member, manager_->MakeSpeedGhost());
    // From here on IsSibling holds. A sibling's own list stays empty, so its Group is just itself
    // and no operation runs back to the master.
    sibling->masterSibling_ = this;
    controlledGroupSiblings_.emplace_back(sibling);
  }
}

// The siblings go down with their master, but a destroyed sibling leaves the master alone. Both
// ghosts are scene objects of their own and have to be destroyed here as well.
void OrthogonalAnimationComponent::OnDestroy() {
  if (manager_) manager_->RemoveFromActiveAnimations(this);
  for (OrthogonalAnimationComponent* sibling : std::exchange(controlledGroupSiblings_, {}))
    if (sibling) World::Get().Destroy(sibling);
  if (ghostVisuals_) World::Get().Destroy(&ghostVisuals_->Owner());
  if (ghostSpeedTransform_) World::Get().Destroy(ghostSpeedTransform_);
}

std::vector<OrthogonalAnimationComponent*> OrthogonalAnimationComponent::Group() {
  std::vector group{this};
  for (OrthogonalAnimationComponent* sibling : controlledGroupSiblings_)
    if (sibling) group.push_back(sibling);
  return group;
}

std::vector<ComponentInstance*> OrthogonalAnimationComponent::Components() const {
  std::vector<ComponentInstance*> components{componentInstance_};
  for (const OrthogonalAnimationComponent* sibling : controlledGroupSiblings_)
    if (sibling && sibling->componentInstance_) components.push_back(sibling->componentInstance_);
  return components;
}

std::shared_ptr<engine::Sprite> OrthogonalAnimationComponent::LinkedComponentThumbnail() const {
  return SetUpComponent::Thumbnail(*componentInstance_);
}

std::string OrthogonalAnimationComponent::LinkedComponentName() const {
  return SetUpComponent::Name(*componentInstance_);
}

// Compares positions only: a component turned on the spot still counts as standing at its start.
bool OrthogonalAnimationComponent::IsCurrentPositionStartPosition() const {
  return engine::AreEqual(componentInstance_->LayoutPose().position, run_.StartPosition);
}

bool OrthogonalAnimationComponent::IsCurrentPositionOriginalPosition() const {
  return !manager_->Borrowed().HasMoved(*componentInstance_);
}

// Moving ------------------------------------------------------------------------------------------

Vec3 OrthogonalAnimationComponent::PositionNow() const {
  // The clamp keeps the last step of a run on the line: with 2.05 s elapsed of 2 s, Progress is
  // 1.025 and the result is the end itself.
  return glm::mix(run_.StartPosition, run_.EndPosition, std::clamp(Progress(), 0.0f, 1.0f));
}

Vec3 OrthogonalAnimationComponent::ToWorld(Vec3 positionInLayout) const {
  const engine::SceneObject* layout = componentInstance_->OriginalParentTransform;
  if (!layout) layout = Owner().Parent();
  return layout ? layout->ToWorld(positionInLayout) : positionInLayout;
}

// By somebody else, such as a hand or an undo.
bool OrthogonalAnimationComponent::HasBeenMoved(const engine::Pose& poseNow) const {
  constexpr float kLeastMove = 1e-4f, kLeastDegrees = 0.05f;  // holding it alone changes the pose by less
  // Both places go through the same parent, so moving the whole layout is no move of the
  // component. The limit holds in the world: under a parent scaled to 0.01, a shift of 0.001 in
  // the layout is 0.00001 and is ignored.
  return glm::distance(ToWorld(poseNow.position), ToWorld(placed_.position)) >= kLeastMove ||
         engine::AngleBetween(poseNow.rotation, placed_.rotation) >= kLeastDegrees;
}

// Uses editValues_ instead of run_, so a new start that is still being set up doesn't count before
// FinishSetup.
engine::Pose OrthogonalAnimationComponent::Place() const {
  const engine::Pose pose = componentInstance_->LayoutPose();
  return HasBeenMoved(pose) ? pose : engine::Pose{editValues_.StartPosition, placed_.rotation};
}

// Where somebody else has put the component since is its new start. Its way turns with it.
void OrthogonalAnimationComponent::FollowMoves() {
  componentInstance_->EndTransformAnimation();
  const engine::Pose pose = componentInstance_->LayoutPose();
  if (!HasBeenMoved(pose)) return;
  // The way is turned by the difference between the two rotations. From (0,0,0) to (2,0,0), a
  // component moved to (5,0,0) without a turn now ends at (7,0,0); with a quarter turn about z it
  // ends at (5,2,0).
  const Vec3 way = pose.rotation * glm::inverse(placed_.rotation) * (run_.EndPosition - run_.StartPosition);
  run_.StartPosition = pose.position;
  run_.EndPosition = pose.position + way;
  // The saved values move too, or ResetToPreviousValues would bring back the line from before the
  // move.
  editValues_ = run_;
  placed_ = pose;
  timeElapsed_ = 0;
}

void OrthogonalAnimationComponent::PlaceAt(Vec3 position) {
  SetUpComponent::Place(*componentInstance_, {position, placed_.rotation});
  // Reads the pose back instead of storing the requested one, so that a difference made by placing
  // it isn't taken for somebody else's move.
  placed_ = componentInstance_->LayoutPose();
}

void OrthogonalAnimationComponent::MoveTo(Vec3 position) {
  PlaceAt(position);
  componentInstance_->UpdateTransform();
}

// For a single placement, in contrast to the steps of Animate: it ends a running animation and
// reports the moved meshes even if nothing was running.
void OrthogonalAnimationComponent::PutDownAt(Vec3 position) {
  moving_ = false;
  MoveTo(position);
  SceneUpdates::MeshesMoved(Owner());
}

// The navigation mesh is updated only when the animation stops.
void OrthogonalAnimationComponent::Stop() {
  if (std::exchange(moving_, false)) SceneUpdates::MeshesMoved(Owner());
}

void OrthogonalAnimationComponent::ComponentMoved() {
  if (manager_) manager_->NotifyComponentMoved(this);
}

// The event for a grabbed swap alternative names the original component.
void OrthogonalAnimationComponent::OnComponentInstanceIsTrackingStateChanged(ComponentInstance* component,
                                                                             bool isTracking) {
  // A grab of any member is handed to the master, whose Group then holds and stops all of them
  // together.
  if (component == &componentInstance_->Original())
    (IsSibling() ? MasterSibling() : this)->SetIsBeingManipulated(isTracking);
}

void OrthogonalAnimationComponent::SetIsBeingManipulated(bool isBeingManipulated) {
  for (auto* member : Group()) {
    member->isBeingManipulated_ = isBeingManipulated;
    member->ComponentMoved();
    if (isBeingManipulated) member->Stop();
  }
}

// Set-up ------------------------------------------------------------------------------------------

void OrthogonalAnimationComponent::SetComponentSelected(bool selected) {
  for (const auto* member : Group()) {
    if (selected)
      SetUpComponent::ShowOutline(*member->componentInstance_, kOutlineColour, kOutlineWidth);
    else
      SetUpComponent::HideOutline(*member->componentInstance_);
  }
}

void OrthogonalAnimationComponent::StartAnimationSetup() {
  for (auto* member : Group()) {
    // Has to come before Borrow: it ends a transform animation under way and takes the present
    // place as the start, and only then is the component borrowed for PutBack to return later.
    member->FollowMoves();
    manager_->Borrowed().Borrow(*member->componentInstance_);
  }
}

void OrthogonalAnimationComponent::SetStartPosition() {
  for (auto* member : Group()) {
    // The user has moved it by hand, so placed_ is brought up to date; otherwise the next
    // FollowMoves would see a foreign move and shift the line.
    member->placed_ = member->componentInstance_->LayoutPose();
    member->run_.StartPosition = member->placed_.position;
  }
  CreateGhosts();
}

void OrthogonalAnimationComponent::SetEndPosition() {
  // The ends must be read before ResetPositionEndSelectMode, which moves the components back to
  // their starts. SetSpeed needs both points, and ShowRun needs the finished run.
  for (auto* member : Group()) member->run_.EndPosition = member->componentInstance_->LayoutPose().position;
  SetSpeed(kDefaultSpeed);
  ResetPositionEndSelectMode();
  for (auto* member : Group()) member->ShowRun();
}

void OrthogonalAnimationComponent::SetSpeed(float translateSpeed) {
  if (!std::isfinite(translateSpeed) || translateSpeed <= 0) return;
  for (auto* member : Group()) {
    // In the world: the assembly around a part may have a scale of its own.
    const float seconds = glm::distance(member->StartPosition(), member->EndPosition()) / translateSpeed;
    // Each member gets its own time for its own distance: 3 m at 0.5 m/s take 6 s. A speed so
    // small that the division overflows leaves the old time in place. A distance of 0 gives 0 s,
    // which Progress treats as finished.
    if (std::isfinite(seconds)) member->run_.TargetTime = seconds;
  }
}

void OrthogonalAnimationComponent::SetOnPathStart(bool startOnPath) {
  for (auto* member : Group()) member->startOnPathStart_ = startOnPath;
}

// The speed ghost's clock is the playback's clock too; DestroySpeedGhost sets it to 0, so the
// first playback begins at the start.
void OrthogonalAnimationComponent::FinishSetup() {
  DestroyGhosts();
  DestroySpeedGhost();
  for (auto* member : Group()) {
    member->editValues_ = member->run_;
    member->finishedSetup_ = true;
  }
}

void OrthogonalAnimationComponent::ResetToPreviousValues() {
  for (auto* member : Group()) member->run_ = member->editValues_;
}

void OrthogonalAnimationComponent::ResetPositionStartSelectMode() {
  for (auto* member : Group()) {
    manager_->Borrowed().PutBack(*member->componentInstance_);
    // The component has just been put back from outside PlaceAt, so placed_ must follow, or this
    // would count as a move.
    member->placed_ = member->componentInstance_->LayoutPose();
  }
  ComponentMoved();
}

void OrthogonalAnimationComponent::ResetPositionEndSelectMode() {
  // PutDownAt keeps the rotation in placed_, so a turn made while choosing the end is undone along
  // with the shift.
  for (auto* member : Group()) member->PutDownAt(member->run_.StartPosition);
  ComponentMoved();
}

// Ghosts ------------------------------------------------------------------------------------------

void OrthogonalAnimationComponent::CreateGhosts() {
  for (auto* member : Group()) member->CreateGhostClone();
}

void OrthogonalAnimationComponent::DestroyGhosts() {
  for (auto* member : Group()) member->DestroyGhostClone();
}

void OrthogonalAnimationComponent::CreateGhostClone() {
  if (ghostVisuals_) return;
  ghostVisuals_ = SetUpComponent::MakeGhost(*componentInstance_, "Orthogonal Animation");
  ghostVisuals_->EnableVisuals(Owner(), ghostVisuals_->Owner());
}

void OrthogonalAnimationComponent::DestroyGhostClone() {
  if (!ghostVisuals_) return;
  ghostVisuals_->DisableVisuals();
  World::Get().Destroy(&ghostVisuals_->Owner());
  ghostVisuals_ = nullptr;
}

// The ghost clone at the end, a line to it, and the speed ghost on that line.
void OrthogonalAnimationComponent::ShowRun() {
  if (ghostVisuals_) ghostVisuals_->Owner().SetPosition(EndPosition());
  ghostSpeedTransform_->Get<engine::LineRenderer>()->SetPoints(std::array{StartPosition(), EndPosition()});
  ghostSpeedTransform_->SetActive(true);
  // Ends the routine of an earlier run first, since two of them would both advance timeElapsed_
  // and double the ghost's speed.
  speedGhostRun_.Stop();
  if (Owner().IsActiveInHierarchy()) speedGhostRun_ = StartRoutine(ShowSpeedGhost());
}

engine::Routine OrthogonalAnimationComponent::ShowSpeedGhost() {
  while (ghostSpeedTransform_) {
    timeElapsed_ += engine::Clock::Step();
    if (timeElapsed_ > run_.TargetTime) timeElapsed_ = 0;
    ghostSpeedTransform_->SetPosition(ToWorld(PositionNow()));
    co_await engine::NextFrame();
  }
}

// Hides the line and its ghost for use in the next set-up; the object itself lives until
// OnDestroy. A ghost clone that still exists goes back from the end to the start.
void OrthogonalAnimationComponent::DestroySpeedGhost() {
  for (auto* member : Group()) {
    if (member->ghostVisuals_) member->ghostVisuals_->Owner().SetPosition(member->StartPosition());
    if (member->ghostSpeedTransform_) member->ghostSpeedTransform_->SetActive(false);
    member->speedGhostRun_.Stop();
    member->timeElapsed_ = 0;
  }
}

// Playback ----------------------------------------------------------------------------------------

void OrthogonalAnimationComponent::PlayAnimation() {
  for (auto* member : Group()) {
    if (member->moving_ || member->isBeingManipulated_ || !member->Owner().IsActiveInHierarchy()) continue;
    // Set before the routine starts, because Animate runs only while it is true.
    member->moving_ = true;
    member->animation_.Stop();  // a routine that was paused in this frame is still running, and would double the speed
    member->animation_ = member->StartRoutine(member->Animate());
  }
}

engine::Routine OrthogonalAnimationComponent::Animate() {
  while (moving_) {
    // Comes before the clock: after a foreign move the time is 0, so this step already runs along
    // the new line from its beginning.
    FollowMoves();
    timeElapsed_ += engine::Clock::Step();
    const bool isOver = timeElapsed_ > run_.TargetTime;
    // With a run of 2 s, 1.95 s and a step of 0.1 s give 2.05 s. A loop drops the extra 0.05 s and
    // jumps to the start; a single run keeps it, stands at the end and reports 1.025.
    if (isOver && shouldLoop_) timeElapsed_ = 0;
    MoveTo(PositionNow());
    // Only after MoveTo, so that the navigation mesh is updated with the component at its end.
    if (isOver && !shouldLoop_) Stop();
    if (!IsSibling() && MinimapManager::Instance) MinimapManager::Instance->UpdateMapRenderAfterFrames(1);
    UpdateSlider();
    co_await engine::NextFrame();
  }
}

void OrthogonalAnimationComponent::PauseAnimation() {
  for (auto* member : Group()) member->Stop();
}

void OrthogonalAnimationComponent::SkipToStart() {
  // SkipToSpecifiedValue sends no progress itself, so the listeners of each member are told here,
  // even those of a held one.
  SkipToSpecifiedValue(0);
  for (const auto* member : Group()) member->OnTimeElapsedUpdated(0);
}

void OrthogonalAnimationComponent::SkipToEnd() {
  SkipToSpecifiedValue(1);
  for (const auto* member : Group()) member->OnTimeElapsedUpdated(1);
}

void OrthogonalAnimationComponent::SkipToSpecifiedValue(float value) {
  for (auto* member : Group()) {
    if (member->isBeingManipulated_) continue;  // a grab can start and outlast a recording
    member->FollowMoves();
    // Set after FollowMoves, which may have put it to 0. With a run of 4 s, 0.25 gives 1 s and a
    // place a quarter of the way along; PutDownAt then also pauses.
    member->timeElapsed_ = member->TargetTime() * value;
    member->PutDownAt(member->PositionNow());
  }
  SceneUpdates::RenderMinimap();
}

void OrthogonalAnimationComponent::StandInPlace() {
  for (auto* member : Group()) {
    // A held member is passed over before its flag is set, so StandOnWay leaves it in the hand
    // too. A second call before StandOnWay changes nothing.
    if (member->isBeingManipulated_ || std::exchange(member->standsInPlace_, true)) continue;
    member->FollowMoves();
    // PlaceAt leaves out UpdateTransform and the mesh update, and timeElapsed_ stays, so
    // StandOnWay can find the place on the way again.
    member->PlaceAt(member->run_.StartPosition);
  }
}

void OrthogonalAnimationComponent::StandOnWay() {
  for (auto* member : Group())
    if (std::exchange(member->standsInPlace_, false)) member->PlaceAt(member->PositionNow());
}

void OrthogonalAnimationComponent::ReturnSiblings() {
  for (OrthogonalAnimationComponent* sibling : controlledGroupSiblings_)
    if (sibling && !sibling->isBeingManipulated_) sibling->SkipToStart();
}

void OrthogonalAnimationComponent::SetLooping(bool shouldLoop) {
  for (auto* member : Group()) member->shouldLoop_ = shouldLoop;
}

}  // namespace brindlow
