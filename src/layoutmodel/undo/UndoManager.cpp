/*
 * Keeps the undo and redo stacks and moves records from one to the other as steps are taken. Local
 * edits enter through Record, which publishes them before adding them. The user's steps enter
 * through Request, which runs them at once or queues them for a routine while something they may
 * act on is still loading. Run and UndoAllAsync do the work, and once they have acted FinishStep
 * notes whether loading has begun and refreshes the overlay. Records are moved before they are
 * run, so that lookups of places and groups already describe the state that the step leads to.
 */
#include "layoutmodel/undo/UndoManager.h"

#include <ranges>

#include "engine/core/Log.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/Hierarchy.h"
#include "layoutmodel/components/SceneUpdates.h"
#include "layoutmodel/ILayoutEdits.h"
#include "layoutmodel/LayoutState.h"
#include "layoutmodel/undo/GroupingAction.h"
#include "layoutmodel/undo/MoveActions.h"
#include "shell/ApplicationManager.h"
#include "shell/ExperienceState.h"
#include "shell/SessionState.h"
#include "shell/TrueOrFalse.h"
#include "ui/controllers/ControllerOverlayManager.h"

namespace brindlow {

using engine::Log;
using engine::SceneObject;

namespace {

constexpr const char* kOverlay = "UndoRedo";

// What a step brings back is not there yet, so the next one could not act on it.
bool IsRestoring() {
  // May be null, in which case just the layout's own loading counts.
  const ILayoutEdits* edits = ILayoutEdits::Instance;
  return LayoutState::Instance().IsLoading() || (edits && edits->IsLoadingDetail());
}

}  // namespace

UndoManager& UndoManager::Instance() {
  static UndoManager& manager = *new UndoManager;  // never destroyed, so nothing can outlive it
  return manager;
}

// State -----------------------------------------------------------------------------------------

void UndoManager::Activate() {
  controller_ = ControllerOverlayManager::OtherController();
  // Set before the overlay is shown: SetOverlayDisplay asks CanUndo and CanRedo, which are false
  // while this is.
  isActive_ = true;
  if (!SessionState::Instance().IsFollower()) SetOverlayDisplay(true);
}

void UndoManager::Deactivate() {
  actionHistory_.clear();
  redoActions_.clear();
  places_.clear();
  hasUndoneAll_ = false;
  transforms_.clear();
  sceneryTransforms_.clear();
  removedForGood_.clear();
  // The routine behind `waiting_` is not stopped. It finds the queue empty when it next looks and
  // ends by itself.
  waitingSteps_.clear();
  undoingAll_.Stop();
  lastStepLoads_ = isActive_ = false;
  ShowAvailability(false, false);
  if (controller_) controller_->SetOverlayDataSet(kOverlay, false, true);
}

void UndoManager::SetOverlayDisplay(bool state) {
  if (controller_) controller_->SetOverlayDataSet(kOverlay, state, false);
  if (state) ShowAvailability(CanUndo(), CanRedo());
}

// While state changes are ignored, a call leaves both the flag and the overlay alone. Otherwise
// the flag always follows, but the overlay follows only for somebody who edits an open layout, or
// when forced.
void UndoManager::SetState(bool isActive, bool forceState) {
  if (isIgnoringActiveStateChanges_) {
    Log::Info("UndoManager is ignoring calls to set active state, returning without setting isActive to {}",
              TrueOrFalse(isActive));
    return;
  }
  const bool isEditing = ExperienceState::Instance().IsLayoutOpen() && !SessionState::Instance().IsFollower();
  if (controller_ && (forceState || isEditing)) controller_->SetOverlayDataSet(kOverlay, isActive, forceState);
  isActive_ = isActive;
  if (isActive) ShowAvailability(CanUndo(), CanRedo());
}

void UndoManager::SetIsIgnoringActiveStateChanges(bool isIgnoring) {
  Log::Info("UndoManager Is Ignoring Active State Changes set to {}", TrueOrFalse(isIgnoring));
  isIgnoringActiveStateChanges_ = isIgnoring;
}

void UndoManager::SetIsIgnoringMoveActions(bool isIgnoring) {
  Log::Info("UndoManager Is Ignoring Move Actions set to {}", TrueOrFalse(isIgnoring));
  // Record and Add drop new moves while this is set. Records that are already on the stacks stay
  // and can still be undone.
  isIgnoringMoveActions_ = isIgnoring;
}

void UndoManager::ShowAvailability(bool canUndo, bool canRedo) {
  if (!controller_ || controller_->ActiveOverlay() != kOverlay) return;  // it shows another tool's overlay
  controller_->SetUpperState(canUndo);
  controller_->SetLowerState(canRedo);
}

// The stacks --------------------------------------------------------------------------------------

void UndoManager::Record(std::shared_ptr<IUndoAction> action) {
  // What is not added here must not reach the others either: all have the same stacks.
  if (isIgnoringMoveActions_ && dynamic_cast<const BaseMoveAction*>(action.get())) return;
  // Published first, because the pointer is moved away in the call of Add.
  if (IUndoActionListener* listener = ApplicationManager::Instance().UndoActionListener())
    action->NetworkUndoAction(*listener);
  Add(std::move(action));
}

void UndoManager::Add(std::shared_ptr<IUndoAction> record) {
  // Checked again after Record, since the presenter's records come here through Push without
  // passing it.
  if (const auto* move = dynamic_cast<const BaseMoveAction*>(record.get()); move && isIgnoringMoveActions_) {
    Log::Info("UndoManager Add called with action of type {} while ignoring move actions is true, not adding to stack",
              move->TypeName());
    return;
  }
  // The flag tells on which side the record ends up: false for the undo stack, true for the redo
  // stack, as in AddToRedo and MoveTop.
  record->NotePlaces(places_, false);
  actionHistory_.push_back(std::move(record));
  // The new edit starts from the present state, so what was undone before it no longer fits on
  // top.
  redoActions_.clear();
  waitingSteps_.clear();  // they were requested for the previous records
  ShowAvailability(true, false);
}

// The record added last is the first to be redone, so a stack must be sent from its bottom to its
// top.
void UndoManager::AddToRedo(std::shared_ptr<IUndoAction> record) {
  record->NotePlaces(places_, true);
  redoActions_.push_back(std::move(record));
}

void UndoManager::ForgetMovesOf(const SceneObject& object) {
  const auto movesIt = [&object](const std::shared_ptr<IUndoAction>& record) {
    const auto* move = dynamic_cast<const BaseMoveAction*>(record.get());
    return move && move->Moves(object);
  };
  // The counts are added rather than joined with ||, which would skip the redo stack once the undo
  // stack had lost a record.
  if (std::erase_if(actionHistory_, movesIt) + std::erase_if(redoActions_, movesIt) > 0)
    ShowAvailability(CanUndo(), CanRedo());
}

// Looks for the record closest to the point between the stacks. With one that goes from group 2 to
// group 5 on the undo stack, the answer is 5. Once that is undone and no earlier one remains, it
// is found on the redo stack and the answer is 2.
std::optional<int> UndoManager::RecordedGroup(int instanceId) const {
  const auto latestOf = [instanceId](const Stack& stack) -> const GroupingAction* {
    for (const std::shared_ptr<IUndoAction>& record : std::views::reverse(stack))
      if (const auto* grouping = dynamic_cast<const GroupingAction*>(record.get());
          grouping && grouping->InstanceId() == instanceId)
        return grouping;
    return nullptr;
  };
  if (const GroupingAction* last = latestOf(actionHistory_)) return last->NewGroupIndex();
  if (const GroupingAction* next = latestOf(redoActions_)) return next->PreviousGroupIndex();
  return {};
}

std::optional<engine::Pose> UndoManager::RecordedPlace(int instanceId) const {
  const auto found = places_.find(instanceId);
  return found == places_.end() ? std::nullopt : std::optional(found->second);
}

void UndoManager::MoveTop(Stack& from, Stack& to) {
  if (from.empty()) return;
  // Comparing addresses gives the direction. This has to come before the next line, which empties
  // the pointer.
  from.back()->NotePlaces(places_, &to == &redoActions_);
  to.push_back(std::move(from.back()));
  from.pop_back();
}

// Null if the stack is empty or all its records have lapsed. The stack still owns the result.
IUndoAction* UndoManager::NextOf(const Stack& stack) {
  for (const std::shared_ptr<IUndoAction>& record : std::views::reverse(stack))
    if (!record->HasLapsed()) return record.get();
  return nullptr;
}

void UndoManager::RemovedForGood(int scanId) {
  removedForGood_.insert(scanId);
  // The lapsed record stays on its stack, but it may have been the last one that could be undone
  // or redone.
  ShowAvailability(CanUndo(), CanRedo());
}

bool UndoManager::IsRemovedForGood(int scanId) const {
  // An id that is found in the layout again does not count as removed.
  return removedForGood_.contains(scanId) && !FindComponent(scanId);
}

void UndoManager::Request(Step step) {
  // A step runs at once only if none is waiting; otherwise it would overtake those requested
  // earlier.
  if (waitingSteps_.empty() && !MustWait(step)) return Run(step);
  if (!isActive_) return;
  waitingSteps_.push_back(step);
  if (!waiting_) waiting_ = engine::StartRoutine(RunWaitingSteps());
}

bool UndoManager::MustWait(Step step) {
  // This can only turn the flag off. Once the last step's loading is seen to be over, loading that
  // starts for another reason holds nothing up.
  lastStepLoads_ = lastStepLoads_ && IsRestoring();
  if (lastStepLoads_ || undoingAll_.IsRunning()) return true;
  const IUndoAction* next = step == Step::Redo ? NextOf(redoActions_) : nullptr;
  return next && next->MustWaitToRedo();
}

engine::Routine UndoManager::RunWaitingSteps() {
  while (!waitingSteps_.empty()) {
    if (MustWait(waitingSteps_.front())) {
      co_await engine::NextFrame();
      // Goes back to the loop's condition, since Add or Deactivate may have emptied the queue
      // during the wait and front() needs an element.
      continue;
    }
    const Step step = waitingSteps_.front();
    // Taken off before it runs: what Run calls may lead to Add, which clears the queue.
    waitingSteps_.pop_front();
    Run(step);
  }
}

void UndoManager::Run(Step step) {
  const bool isUndo = step == Step::Undo;
  // Asked again here, as a waiting step may have lost its record since it was requested.
  if (!(isUndo ? CanUndo() : CanRedo())) return;
  (isUndo ? AdditionalUndoHandlingActions : AdditionalRedoHandlingActions)();
  Stack &from = isUndo ? actionHistory_ : redoActions_, &to = isUndo ? redoActions_ : actionHistory_;
  // Lapsed records are moved without being run, and the listener is told of each. With a lapsed
  // record above a good one, a single undo moves two records and tells twice.
  for (; !from.empty() && from.back()->HasLapsed(); Tell(step)) MoveTop(from, to);
  if (from.empty()) return;
  // A copy of the pointer keeps the record alive even if running it changes the stacks.
  const std::shared_ptr<IUndoAction> record = from.back();
  MoveTop(from, to);
  try {
    isUndo ? record->Undo() : record->Redo();
  } catch (...) {
    // A step that fails still counts as taken: its record stays moved and the listener is told, so
    // the stacks remain equal.
    Log::Failure(isUndo ? "Undo" : "Redo");
  }
  FinishStep();
  Tell(step);
}

void UndoManager::Tell(Step step) {
  if (IUndoActionListener* listener = ApplicationManager::Instance().UndoActionListener())
    step == Step::Undo ? listener->Undo() : listener->Redo();
}

void UndoManager::FinishStep() {
  lastStepLoads_ = IsRestoring();
  ShowAvailability(CanUndo(), CanRedo());
  OnCompleteHandlingActions();
  SceneUpdates::RenderMinimap();
}

void UndoManager::UndoAll() {
  if (!undoingAll_) undoingAll_ = engine::StartRoutine(UndoAllAsync());
}

engine::Task<> UndoManager::UndoAllAsync() {
  co_await engine::Until([this] { return !lastStepLoads_ || !IsRestoring(); });
  // Copied, so that the function outlives the wait below even if the member is replaced meanwhile.
  const std::function<engine::Task<>()> reset = UndoAllAction;
  if (!CanUndo() || !reset) co_return;
  AdditionalUndoHandlingActions();
  // Makes the same change to these stacks that the others make to theirs: all records become
  // redoable.
  NetworkedUndoAll();
  // Before the reset, whose models may take long: somebody else may present by then, and needs the same stacks.
  if (IUndoActionListener* listener = ApplicationManager::Instance().UndoActionListener()) listener->UndoAll();
  co_await reset();
  FinishStep();
}

// Finding objects ---------------------------------------------------------------------------------

SceneObject* UndoManager::GetTransform(int instanceId) {
  if (instanceId == ComponentInstance::kNoId) return nullptr;
  // Ask the registry first: `transforms_` may still refer to an object that was deleted in this frame.
  if (const ComponentInstance* component = FindComponent(instanceId)) return &component->Owner();
  const auto recorded = transforms_.find(instanceId);
  return recorded == transforms_.end() ? nullptr : recorded->second.Get();
}

std::vector<SceneObject*> UndoManager::GetTransforms(int instanceId) {
  SceneObject* transform = GetTransform(instanceId);
  return transform ? std::vector{transform} : std::vector<SceneObject*>();
}

SceneObject* UndoManager::GetTransform(const std::string& fullPath) {
  if (const auto recorded = sceneryTransforms_.find(fullPath); recorded != sceneryTransforms_.end()) {
    if (recorded->second) return recorded->second;
    // The object is gone, so the entry is dropped and the path is searched again.
    sceneryTransforms_.erase(recorded);
  }
  if (!BaseComponentManager::Instance) return nullptr;
  SceneObject* found = Hierarchy::Find(BaseComponentManager::Instance->Owner(), fullPath);
  // Only a hit is remembered. A path that is not found now is searched again at the next call.
  if (found) SetTransform(fullPath, found);
  return found;
}

}  // namespace brindlow
