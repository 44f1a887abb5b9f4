/*
 * Runs a motion analysis as a state machine over a list of picked targets, and tells listeners
 * when either changes. Picking adds or drops targets, and confirming their start poses readies the
 * attempt. The first move that a listed target reports then begins it, and once the live targets
 * are all at their end poses, a routine announces completion at the end of the frame. Initialise
 * must run before path analysis is requested, since it links the manager that takes the request.
 */
#include "pathanalysis/analysis/ComponentManipulationAnalysisManager.h"

#include <algorithm>

#include "engine/core/Living.h"
#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/data/Preferences.h"
#include "input/hints/ControllerTooltipMessage.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layout/editing/menu/MenuRowLayoutManipulate.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "pathanalysis/analysis/AnalysisTargetComponent.h"
#include "pathanalysis/PathAnalysisManager.h"
#include "pathanalysis/setup/SetUpComponent.h"
#include "pathanalysis/setup/SetUpMode.h"
#include "pathanalysis/ui/PathAnalysisPanel.h"

namespace brindlow {

using engine::Log;
using enum CMAState;

COMPONENT(ComponentManipulationAnalysisManager, FIELD(TargetOutlineWidth), FIELD(TargetOutlineColor),
          FIELD(TargetOutlineUnmovedColor), FIELD(TargetOutlineMovedColor), FIELD(PartSelectTooltip).Required())

namespace {

constexpr const char* kEndsRecordingKey = "EndPathAnalysisOnCMACompletion";

}  // namespace

void ComponentManipulationAnalysisManager::Initialise() {
  if (std::exchange(hasInitialised_, true)) return;
  EnsureInstance();
  pathAnalysisManager_ = PathAnalysisManager::Instance;
  pathAnalysisManager_->Initialise();
  pathAnalysisManager_->SetLinkedCMAManager(this);
  LayoutBehaviour::Instance->SetTool(InteractionMode::CMASelectPart, this);
  // Picking a component that is already a target drops it, so the check keeps this from making a
  // new target out of a component that isn't one.
  const auto drop = [this](ComponentInstance& component) {
    if (component.Owner().Get<AnalysisTargetComponent>()) ComponentPartSelected(component);
    if (targets_.empty()) SetCurrentState(SelectComponent);
  };
  mode_.Initialise(*this, {.exit = [this] { ExitCMAMode(); }, .abandon = drop});
}

bool ComponentManipulationAnalysisManager::EndPathAnalysisRecordingOnCMACompletion() {
  return engine::Preferences::Instance().GetInt(kEndsRecordingKey, 1) == 1;
}

void ComponentManipulationAnalysisManager::SetEndPathAnalysisRecordingOnCMACompletion(bool ends) {
  engine::Preferences::Instance().SetInt(kEndsRecordingKey, ends ? 1 : 0);
}

// The mode ----------------------------------------------------------------------------------------

void ComponentManipulationAnalysisManager::EnterCMAMode() {
  inCMAMode_ = true;
  IGrabFilter::Instance = this;
  SetGrabModeToggleVisibility(true);
  SetUpMode::Begin();
  InCMAModeStatusChanged(true);
}

void ComponentManipulationAnalysisManager::ExitCMAMode() {
  // Also runs on destruction, so it must do nothing when the mode was never entered or has already
  // been left.
  if (!std::exchange(inCMAMode_, false)) return;
  IGrabFilter::Instance = nullptr;
  SetGrabModeToggleVisibility(false);
  Log::Warning("Should check whether the user is able to leave CMA mode");
  SetLayoutPartSelectEnabled(false);
  DeinitialiseAnalysisTargetComponents();
  // The state isn't changed here, so SetCurrentState doesn't stop a pending completion, which
  // could otherwise still be announced after the mode has ended.
  completion_.Stop();
  mode_.End();
  InCMAModeStatusChanged(false);
}

void ComponentManipulationAnalysisManager::SetGrabModeToggleVisibility(bool isVisible) const {
  if (pathAnalysisManager_ && pathAnalysisManager_->Panel())
    pathAnalysisManager_->Panel()->SetGrabModeToggleVisibility(isVisible);
}

void ComponentManipulationAnalysisManager::SetCurrentState(CMAState state) {
  if (std::exchange(state_, state) == state) return;
  // A completion still waiting for the end of the frame belongs to the state being left and would
  // overwrite the new one.
  completion_.Stop();
  for (AnalysisTargetComponent* target : LiveTargets()) target->UpdateGhostVisualsActiveState();
  if ((state == SetStartPosition || state == ReadyToMoveToEnd) && MenuRowLayoutManipulate::Instance)
    MenuRowLayoutManipulate::Instance->SetGrabModeToggleState(true);
  CurrentCMAStateChanged(state);
}

bool ComponentManipulationAnalysisManager::CanBeGrabbed(const engine::SceneObject& focused) const {
  if (LayoutState::Instance().Interaction() == InteractionMode::CMASelectPart) return true;
  // The search goes up from the focused object, so a child part of a target is judged by that
  // target, and an object under no target can't be grabbed.
  const auto* target = focused.GetInParents<AnalysisTargetComponent>();
  return target && target->CanBeGrabbed();
}

// Targets -----------------------------------------------------------------------------------------

void ComponentManipulationAnalysisManager::SetLayoutPartSelectEnabled(bool enabled) {
  if (LayoutBehaviour::Instance) LayoutBehaviour::Instance->ComponentManipulationAnalysisPartSelect(enabled);
  if (enabled) SetCurrentState(SelectComponent);
}

bool ComponentManipulationAnalysisManager::IsTarget(const AnalysisTargetComponent* target) const {
  return std::ranges::any_of(targets_, [=](const auto& listed) { return listed.Get() == target; });
}

std::vector<AnalysisTargetComponent*> ComponentManipulationAnalysisManager::LiveTargets() const {
  return engine::Living(targets_);
}

void ComponentManipulationAnalysisManager::ComponentPartSelected(ComponentInstance& component) {
  if (auto* known = component.Owner().Get<AnalysisTargetComponent>()) {
    // Only the main target of a group is listed, so picking a sibling drops the whole group
    // through its master.
    AnalysisTargetComponent& target = known->Master();
    // Off the list first, so that NotifyAnalysisTargetHasMoved ignores the move back that
    // Deinitialise causes.
    std::erase_if(targets_, [&](const auto& listed) { return listed.Get() == &target; });
    target.Deinitialise();
  } else {
    auto* target = component.Owner().Add<AnalysisTargetComponent>();
    target->Initialise(*this, component);
    target->SetIsCurrentTarget(true);
    targets_.emplace_back(target);
  }
  AnnounceTargets();
}

// Listeners get the list after references to destroyed targets are removed. The second event is
// raised only when the list turns from empty to filled or back: going from 0 to 1 targets sends
// true, from 1 to 2 nothing, and from 1 to 0 false.
void ComponentManipulationAnalysisManager::AnnounceTargets() {
  std::erase_if(targets_, [](const auto& target) { return !target; });
  CurrentAnalysisTargetComponentsChanged(targets_);
  if (const bool hasTargets = !targets_.empty(); std::exchange(hasValidTargets_, hasTargets) != hasTargets)
    ValidAnalysisTargetComponentsStateChanged(hasTargets);
}

// Clears the list first, so that the targets' return to their places doesn't count as the user's move and complete the
// analysis.
void ComponentManipulationAnalysisManager::DeinitialiseAnalysisTargetComponents() {
  if (targets_.empty()) return;
  for (AnalysisTargetComponent* target : std::exchange(targets_, {}))
    if (target) target->Deinitialise();
  AnnounceTargets();
}

void ComponentManipulationAnalysisManager::ClearCurrentAnalysisTargets() {
  DeinitialiseAnalysisTargetComponents();
  SetCurrentState(SelectComponent);
}

// With no live targets this is true, while AnyTargetsAtEndPositionAndRotation is then false.
bool ComponentManipulationAnalysisManager::AllTargetsAtEndPositionAndRotation() const {
  return std::ranges::all_of(LiveTargets(), &AnalysisTargetComponent::IsAtEndPositionAndRotation);
}

bool ComponentManipulationAnalysisManager::AnyTargetsAtEndPositionAndRotation() const {
  return std::ranges::any_of(LiveTargets(), &AnalysisTargetComponent::IsAtEndPositionAndRotation);
}

// The attempt -------------------------------------------------------------------------------------

void ComponentManipulationAnalysisManager::ResetAnalysisTargetsPositions() {
  if (targets_.empty()) return Log::Error("ResetAnalysisTargetPosition was called, but no Analysis Targets found");
  for (AnalysisTargetComponent* target : LiveTargets()) target->SetToEnd();
}

void ComponentManipulationAnalysisManager::ConfirmAnalysisTargetsStartPositions() {
  if (targets_.empty())
    return Log::Error("ConfirmAnalysisTargetsStartPositions was called, but no Analysis Targets found");
  for (AnalysisTargetComponent* target : LiveTargets()) {
    SetUpComponent::Release(*target->LinkedComponent());
    target->CaptureAnalysisStartValues();
  }
  // Set after the loop, because a move reported in ReadyToMoveToEnd would begin the attempt.
  SetCurrentState(ReadyToMoveToEnd);
}

void ComponentManipulationAnalysisManager::ReturnToEditStartPositionMode() {
  // True discards the captured start once the target is back on it, so the next confirmation
  // captures a new one.
  for (AnalysisTargetComponent* target : LiveTargets()) target->SetToStart(true);
  SetCurrentState(SetStartPosition);
}

void ComponentManipulationAnalysisManager::UsePathAnalysisRequested() {
  if (state_ != ReadyToMoveToEnd)
    return Log::Error("Use Path Analysis requested when current CMA state is {}, returning", engine::EnumText(state_));
  SetCurrentState(WaitingForPathAnalysisOptionsConfirmation);
  pathAnalysisManager_->RequestCMAPathAnalysis();
}

void ComponentManipulationAnalysisManager::RestartCurrentAttempt() {
  // Relies on the order of CMAState: the three values before ReadyToMoveToEnd come before a start
  // is captured, and the rest, including the wait for the recording options, may restart.
  if (state_ < ReadyToMoveToEnd)
    return Log::Error("Restart Current Attempt requested when current CMA state is {}, returning",
                      engine::EnumText(state_));
  for (AnalysisTargetComponent* target : LiveTargets()) target->SetToStart(false);
  SetCurrentState(ReadyToMoveToEnd);
}

void ComponentManipulationAnalysisManager::UserCancelledRecording() {
  for (AnalysisTargetComponent* target : LiveTargets()) target->SetToStart(false);
  SetCurrentState(WaitingForPathAnalysisOptionsConfirmation);
}

// Ignores a target that isn't listed. With two targets, the first move begins the attempt, one
// arriving at its end pose changes nothing more, and the report that finds both there completes
// it.
void ComponentManipulationAnalysisManager::NotifyAnalysisTargetHasMoved(AnalysisTargetComponent* target) {
  if (!IsTarget(target)) return;
  CurrentAnalysisTargetComponentHasMoved(target);
  if (state_ == ManipulatingComponent && AllTargetsAtEndPositionAndRotation())
    SetMotionAnalysisSuccessfullyCompleted();
  else if (state_ == ReadyToMoveToEnd)
    SetCurrentState(ManipulatingComponent);
}

void ComponentManipulationAnalysisManager::SetMotionAnalysisSuccessfullyCompleted() {
  // Several targets may report in one frame, but only one routine may wait.
  if (!completion_) completion_ = StartRoutine(AnnounceCompletion());
}

engine::Routine ComponentManipulationAnalysisManager::AnnounceCompletion() {
  co_await engine::EndOfFrame();
  // Let go of first, because SetCurrentState stops completion_, which would be this very routine.
  completion_ = {};
  SetCurrentState(ManipulationSuccessfullyComplete);
}

}  // namespace brindlow
