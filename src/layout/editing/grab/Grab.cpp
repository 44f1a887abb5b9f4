/*
 * Carries out one hand's grab from taking to release. Taking registers the hand on the components
 * and, if no other hand holds them, parents them to a holder object that the subclass places. A
 * second hand starts two-handed grabbing instead and leaves the carrying as it is. On release the
 * last hand sets the components down or snaps to the ghost, restores the parents and commits the
 * move; an earlier hand just ends the two-handed grab.
 */
#include "layout/editing/grab/Grab.h"

#include "engine/core/Living.h"
#include "engine/core/World.h"
#include "input/pointer/GazeRayHandler.h"
#include "layout/editing/grab/GrabBehaviour.h"
#include "layout/editing/grab/GrabManager.h"
#include "layout/editing/grab/TwoHandedGrabManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/SceneUpdates.h"
#include "layoutmodel/groups/GroupingManager.h"

namespace brindlow {

namespace {

// Kept as references, because a component may be destroyed during the grab.
std::vector<engine::Ref<ComponentInstance>> GrabSet(ComponentInstance& candidate) {
  const std::vector<ComponentInstance*> components = GroupingManager::MovedWith(candidate);
  return {components.begin(), components.end()};
}

}  // namespace

// A second hand copies the record of the first, which has the poses from before either moved.
Grab::Grab(GrabBehaviour& hand, ComponentInstance& candidate)
    : hand_(hand),
      candidate_(&candidate),
      components_(GrabSet(candidate)),
      recorder_(IsShared() ? *candidate.GetOtherActiveGrabBehaviour(&hand)->CurrentMove()
                           : MoveRecorder(Components())) {}

std::vector<ComponentInstance*> Grab::Components() const {
  return engine::Living(components_);
}

// Leaves out this hand, so the answer is the same before and after it registers itself.
bool Grab::IsShared() const {
  return std::ranges::any_of(components_, [this](const ComponentInstance* component) {
    return component && component->GetOtherActiveGrabBehaviour(&hand_);
  });
}

void Grab::Take() {
  holder_ = engine::World::Get().Create("GrabbedComponentHolder");
  scope_.TakeOver(hand_.Gestures(), &GestureHandler::TriggerPressed);
  hand_.GazeRayHandler()->SetGazeVisualsState(false);
  for (ComponentInstance* component : Components()) Hold(*component);
  OnTaken();
  // With a second hand the components already hang on the first hand's holder.
  if (!IsShared()) Carry();
}

void Grab::Hold(ComponentInstance& component) {
  if (GrabBehaviour* first = component.GetOtherActiveGrabBehaviour(&hand_))
    TwoHandedGrabManager::Instance->StartTwoHandedGrabbing(*first->GazeRayHandler(), *hand_.GazeRayHandler(), *first,
                                                           component, TurnsWithBothHands());
  else
    GrabManager::Instance->RememberParent(component);
  component.ActiveGrabBehaviours.emplace_back(&hand_);
  component.SetTracking(true, &hand_);
  component.HideBoundingBox();
  // Members of a group get no ghost, so they can't snap on release.
  if (hand_.IsGrabSnapToggleOn && !component.Owner().Get<GroupedComponent>()) component.StartGhostsOnGrab();
  hand_.PauseRoomTransition(component.Owner());
}

void Grab::Carry() {
  const std::vector<ComponentInstance*> components = Components();
  // The holder is placed before it gets children; moving it later would drag them along.
  PlaceHolder(GroupingManager::CalculateCollectiveBounds(components));
  for (ComponentInstance* component : components) component->Owner().SetParent(holder_);
  OnCarrying();
}

void Grab::Release() {
  const bool isLastHand = !IsShared();
  // Asked before LetGo, which stops the ghosts.
  const bool snapsToGhost = isLastHand && hand_.IsGrabSnapToggleOn && candidate_ && candidate_->GhostCreated() &&
                            candidate_->IsComponentInSnappingRange();
  if (isLastHand && !snapsToGhost && holder_) SetDown();
  for (ComponentInstance* component : Components()) LetGo(*component);
  // Follows LetGo, so the snap acts on a component that is back under its own parent.
  if (snapsToGhost) candidate_->ResetToGhost();
  if (isLastHand) {
    // Comes after setting down, reparenting and snapping, so the record ends with the final pose.
    recorder_.Commit();
    for (ComponentInstance* component : Components()) SceneUpdates::MeshesMoved(component->Owner());
  } else if (TwoHandedGrabManager::Instance) {
    TwoHandedGrabManager::Instance->StopTwoHandedGrabbing();
  }

  OnReleased();
  scope_.End();
  if (GazeRayHandler* ray = hand_.GazeRayHandler()) ray->SetGazeVisualsState(true);
  // Goes last: by now LetGo or the end of the two-handed grab has dealt with the components it
  // carried.
  if (holder_) engine::World::Get().Destroy(holder_);
  SceneUpdates::RenderMinimap();
}

void Grab::LetGo(ComponentInstance& component) {
  component.SetTracking(false, &hand_);
  std::erase_if(component.ActiveGrabBehaviours, [this](const auto& grab) { return grab.Key() == hand_.Key(); });
  // While the other hand still holds the component, its ghosts and its remembered parent are still
  // needed.
  if (component.HasActiveGrabs()) return;
  component.StopGhosts();
  if (GrabManager::Instance) GrabManager::Instance->RestoreParent(component);
}

}  // namespace brindlow
