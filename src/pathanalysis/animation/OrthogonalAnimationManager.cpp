/*
 * Leads the user through setting up an animation and plays the finished ones.
 * ComponentPartSelected makes or finds the animation and stores it in currentComponent_, on which
 * the later steps work: start, end, settings, then CompleteAnimationSetup, which puts it in the
 * active list. SetCurrentState moves to a step and does its preparations, while EnterState only
 * stores the state and tells the listeners. Leaving halfway goes through ClearSelectedComponent,
 * which puts the components back and drops either the edit or the whole new animation.
 */
#include "pathanalysis/animation/OrthogonalAnimationManager.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "input/hints/ControllerTooltipMessage.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layout/editing/menu/MenuRowLayoutManipulate.h"
#include "pathanalysis/analysis/AnalysisTargetComponent.h"
#include "pathanalysis/animation/OrthogonalAnimationManipulationHandler.h"
#include "pathanalysis/PathAnalysisManager.h"
#include "pathanalysis/setup/SetUpMode.h"
#include "ui/menu/InteractionMenuManager.h"

namespace brindlow {

using enum OrthogAnimState;

COMPONENT(OrthogonalAnimationManager, FIELD(manipulationHandler_).Required(),
          FIELD(ghostSpeedTransformTemplate_).Required(), FIELD(partSelectTooltip_))

void OrthogonalAnimationManager::OnWake() {
  Instance = this;
  IComponentPlaces::Instance = this;
}

void OrthogonalAnimationManager::Initialise() {
  // The flag is set before anything else, so a nested call returns at once too.
  if (std::exchange(hasInitialised_, true)) return;
  Instance = this;
  paManager_ = PathAnalysisManager::Instance;
  paManager_->Initialise();
  paManager_->SetLinkedOrthogonalAnimationManager(this);
  LayoutBehaviour::Instance->SetTool(InteractionMode::OrthogAnimSelectPart, this);
  mode_.Initialise(*this, {.exit = [this] { ExitOrthogonalAnimationMode(); },
                           .abandon = [this](ComponentInstance&) { ClearSelectedComponent(); }});
  LayoutState::Instance().ComponentRemoved.Add(this, &OrthogonalAnimationManager::OnComponentRemoved);
}

// The mode ----------------------------------------------------------------------------------------

void OrthogonalAnimationManager::EnterOrthogonalAnimationMode() {
  SetUpMode::Begin();
  IGrabFilter::Instance = this;
  InOrthogonalAnimateModeStatusChanged(true);
}

void OrthogonalAnimationManager::ExitOrthogonalAnimationMode() {
  if (!InOrthogonalAnimationMode()) return;
  // Must come before NotInOrthogAnimMode is entered, because it ends by going back to
  // SelectComponent or Edit.
  ClearSelectedComponent();
  IGrabFilter::Instance = nullptr;
  EnterState(NotInOrthogAnimMode);
  engine::Log::Warning("Should check whether the user is able to leave Orthogonal Animation mode");
  SetLayoutPartSelectEnabled(false);
  CurrentOrthogonalAnimationEditTargetChanged(nullptr, false);
  ValidOrthogonalAnimationTargetComponentStateChanged(false);
  mode_.End();
  InOrthogonalAnimateModeStatusChanged(false);
}

bool OrthogonalAnimationManager::CanBeGrabbed(const engine::SceneObject& focused) const {
  if (LayoutState::Instance().Interaction() == InteractionMode::OrthogAnimSelectPart) return true;
  const auto* animation = focused.GetInParents<Animation>();
  // The check of currentComponent_ matters: an animation that is no sibling has no master, and
  // with nothing chosen the two null pointers would be equal and allow the grab.
  return animation && currentComponent_ &&
         (animation == CurrentComponent() || animation->MasterSibling() == CurrentComponent());
}

// Needs a current component for SelectEndPosition and SetStartPosition. Asking for the present
// state does nothing, so neither the box nor the set-up is begun twice.
void OrthogonalAnimationManager::SetCurrentState(OrthogAnimState newState) {
  if (newState == currentState_) return;
  if (newState == SelectEndPosition) {
    MenuRowLayoutManipulate::Instance->SetGrabModeToggleState(false);
    MenuRowLayoutManipulate::Instance->SetManipBoxToggleState(false);
    InteractionMenuManager::Instance->SetInteractionMenuModeOverride(
        InteractionMenuOverrideState::ComponentAnimationSetup);
    BeginEncapsulateModel();
  } else if (newState == SetStartPosition) {
    currentComponent_->StartAnimationSetup();
    // Begun after StartAnimationSetup has ended any transform animation on the components.
    // CompleteAnimationSetup hands it to mode_.Keep, so each new set-up has to pass through this
    // state first.
    moveToStart_.emplace(currentComponent_->Components());
  }
  EnterState(newState);
}

void OrthogonalAnimationManager::EnterState(OrthogAnimState state) {
  if (std::exchange(currentState_, state) != state) CurrentOrthogonalAnimationStateChanged(state);
}

// Choosing a component ------------------------------------------------------------------------------

void OrthogonalAnimationManager::SetLayoutPartSelectEnabled(bool enabled) {
  if (LayoutBehaviour::Instance) LayoutBehaviour::Instance->OrthogonalAnimationMovePartSelect(enabled);
  if (enabled) EnterState(SelectComponent);
}

engine::SceneObject& OrthogonalAnimationManager::MakeSpeedGhost() {
  return *ghostSpeedTransformTemplate_->Make(&Owner());
}

void OrthogonalAnimationManager::ComponentPartSelected(ComponentInstance& component) {
  Animation* animation = component.Owner().Get<Animation>();
  // Decides what happens on cancelling: an existing animation is kept with its old values, a new
  // one is destroyed.
  editingExistingComponent_ = animation != nullptr;
  if (!animation) {
    animation = component.Owner().Add<Animation>();
    animation->Initialise(*this, component, MakeSpeedGhost());
  }
  // Whichever member of a group is picked, the group's one master animation is edited.
  if (animation->IsSibling()) animation = animation->MasterSibling();

  if (currentComponent_) currentComponent_->SetComponentSelected(false);
  // Picking the current component again deselects it: the first pick of A makes A current, the
  // second leaves none.
  currentComponent_ = animation == CurrentComponent() ? nullptr : animation;
  if (currentComponent_) currentComponent_->SetComponentSelected(true);
  // Remembered so that BackToSelectComponent returns to the list. Set before the event below,
  // whose second argument is true only for an existing animation picked outside the list.
  if (currentState_ == Edit) editingFromList_ = true;
  CurrentOrthogonalAnimationEditTargetChanged(currentComponent_, editingExistingComponent_ && !editingFromList_);
  ValidOrthogonalAnimationTargetComponentStateChanged(CurrentComponent() != nullptr);
}

void OrthogonalAnimationManager::NotifyComponentMoved(Animation* component) {
  // Siblings report their moves as well, but are never current, so a grabbed group gives one
  // event, from its master.
  if (component == CurrentComponent()) CurrentComponentPositionMoved(component);
}

// Start, end and settings -----------------------------------------------------------------------------

void OrthogonalAnimationManager::BeginEncapsulateModel() {
  BoxRequest request;
  for (ComponentInstance* component : currentComponent_->Components()) request.manipulatables.emplace_back(component);
  manipulationHandler_->EncapsulateModel(std::move(request));
}

void OrthogonalAnimationManager::EndEncapsulateModel() {
  manipulationHandler_->DisableManipulationBox();
}

void OrthogonalAnimationManager::ConfirmOrthogonalAnimationStartPosition() {
  // The start is recorded before SelectEndPosition opens the box with which the user moves the
  // component away from it.
  currentComponent_->SetStartPosition();
  SetCurrentState(SelectEndPosition);
}

void OrthogonalAnimationManager::ConfirmOrthogonalAnimationEndPosition() {
  // The box is closed first, since SetEndPosition moves the components back to their starts.
  EndEncapsulateModel();
  currentComponent_->SetEndPosition();
  EnterState(OtherSettings);
}

void OrthogonalAnimationManager::ResetComponentPositionEndMode() {
  // The box is closed for the move and opened again around the components at their start.
  EndEncapsulateModel();
  currentComponent_->ResetPositionEndSelectMode();
  BeginEncapsulateModel();
  manipulationHandler_->ResetHandleGrabbed();
}

void OrthogonalAnimationManager::CompleteAnimationSetup() {
  // An edited animation is in the list already and mustn't be added twice, or it would get two
  // rows.
  if (std::ranges::none_of(activeOrthogonalAnimations_,
                           [this](const Animation* listed) { return listed == CurrentComponent(); }))
    activeOrthogonalAnimations_.push_back(currentComponent_);
  // Must come before ClearComponent, which resets a finished animation to its saved values:
  // FinishSetup has just saved the new ones, so the reset keeps them. In the other order an edit
  // would be lost.
  currentComponent_->FinishSetup();
  mode_.Keep(currentComponent_->Components(), *moveToStart_);
  ClearComponent();
  editingExistingComponent_ = editingFromList_ = false;
  EnterState(EndConfirmationMode);
}

// Dropping and going back -----------------------------------------------------------------------------

void OrthogonalAnimationManager::ClearComponent() {
  // Emptied before the events go out, so listeners that ask for the current component already find
  // none.
  Animation* current = std::exchange(currentComponent_, nullptr);
  if (!current) return;
  // A new animation that was never finished has no saved set-up to go back to.
  if (current->FinishedSetup()) current->ResetToPreviousValues();
  current->SetComponentSelected(false);
  CurrentOrthogonalAnimationEditTargetChanged(nullptr, false);
  CurrentOrthogonalAnimationControlTargetChanged(nullptr);
  ValidOrthogonalAnimationTargetComponentStateChanged(false);
}

void OrthogonalAnimationManager::ClearSelectedComponent() {
  if (!currentComponent_) return;  // it was removed before the user answered the question
  EndEncapsulateModel();
  // The components are put back while the animation still exists, as it knows the members of its
  // group; after DestroyComponent there would be nothing to ask.
  currentComponent_->ResetPositionStartSelectMode();
  for (ComponentInstance* component : currentComponent_->Components()) mode_.Return(*component);
  currentComponent_->DestroyGhosts();
  currentComponent_->DestroySpeedGhost();
  if (editingExistingComponent_)
    ClearComponent();
  else
    DestroyComponent(currentComponent_);
  BackToSelectComponent();
}

void OrthogonalAnimationManager::DestroyComponent(Animation* component) {
  if (!component) return;
  // Cleared while the animation is still alive, because ClearComponent removes the outline through
  // it.
  if (component == CurrentComponent()) ClearComponent();
  RemoveFromActiveAnimations(component);
  engine::World::Get().Destroy(component);
  ComponentDeleted();
}

void OrthogonalAnimationManager::RemoveFromActiveAnimations(const Animation* component) {
  // Also drops entries whose animation is gone. The animation's OnDestroy calls this again, which
  // covers animations destroyed by other means and changes nothing the second time.
  std::erase_if(activeOrthogonalAnimations_, [=](const Animation* listed) { return !listed || listed == component; });
}

void OrthogonalAnimationManager::BackToSelectComponent() {
  EnterState(std::exchange(editingFromList_, false) ? Edit : SelectComponent);
}

void OrthogonalAnimationManager::BackToStartSelect() {
  EndEncapsulateModel();
  // Puts the components back before SetCurrentState borrows them anew and begins a new move to the
  // start.
  currentComponent_->ResetPositionStartSelectMode();
  currentComponent_->DestroyGhosts();
  SetCurrentState(SetStartPosition);
}

void OrthogonalAnimationManager::BackToEndSelect() {
  // The start and the ghost clone are kept; only the end is chosen again, in the box that
  // SetCurrentState opens.
  currentComponent_->ResetPositionEndSelectMode();
  currentComponent_->DestroySpeedGhost();
  SetCurrentState(SelectEndPosition);
}

// Playback ----------------------------------------------------------------------------------------

void OrthogonalAnimationManager::ForAll(void (Animation::*operation)()) {
  // Goes over a copy, since the list shrinks when an animation is destroyed; the check skips those
  // that have gone meanwhile.
  for (Animation* animation : std::vector(activeOrthogonalAnimations_))
    if (animation) (animation->*operation)();
}

void OrthogonalAnimationManager::ForCurrent(void (Animation::*operation)()) {
  if (Animation* current = currentComponent_) (current->*operation)();
}

void OrthogonalAnimationManager::StartAnimations() {
  // Every animation is put at its start, including those that aren't played below: the ones set
  // not to start by themselves and the ones on an analysis target.
  AllAnimationsToStart();
  for (Animation* animation : std::vector(activeOrthogonalAnimations_))
    if (animation && animation->StartOnPathStart() && !animation->Owner().Get<AnalysisTargetComponent>())
      animation->PlayAnimation();
}

void OrthogonalAnimationManager::StandInPlaces() {
  ForAll(&Animation::StandInPlace);
  areInPlaces_ = true;
}

void OrthogonalAnimationManager::OnLateUpdate() {
  // The components stand in their places only until the next late update. The flag is cleared by
  // the same step, so other frames cost nothing.
  if (std::exchange(areInPlaces_, false)) ForAll(&Animation::StandOnWay);
}

engine::Pose OrthogonalAnimationManager::PlaceOf(const ComponentInstance& component) const {
  const auto* animation = component.Owner().Get<Animation>();
  // A component halfway from 0 to 2 m stands at 1 m, but its place is 0. This holds for siblings
  // too, because FinishSetup marks each member; without a finished animation the present pose
  // counts.
  return animation && animation->FinishedSetup() ? animation->Place() : component.LayoutPose();
}

// Its animation ends with it, also for the other members of its group.
void OrthogonalAnimationManager::OnComponentRemoved(int instanceId) {
  for (Animation* animation : std::vector(activeOrthogonalAnimations_))
    if (animation && animation->LinkedComponent()->InstanceId() == instanceId) animation->ReturnSiblings();
}

// In playback the current component is the one being controlled. No outline is shown and no edit
// event is sent, unlike in ComponentPartSelected; null leaves the controls without a target.
void OrthogonalAnimationManager::ComponentToAnimateSelected(Animation* component) {
  currentComponent_ = component;
  CurrentOrthogonalAnimationControlTargetChanged(component);
}

void OrthogonalAnimationManager::CurrentAnimationSkipToSpecifiedTime(float value) {
  if (currentComponent_) currentComponent_->SkipToSpecifiedValue(value);
}

void OrthogonalAnimationManager::CurrentAnimationLoopToggled(bool shouldLoop) {
  if (currentComponent_) currentComponent_->SetLooping(shouldLoop);
}

}  // namespace brindlow
