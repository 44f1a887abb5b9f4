#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "layoutmodel/undo/IUndoAction.h"
#include "layoutmodel/undo/UndoActions.h"

namespace brindlow {

class ControllerOverlayViewModel;

// The undo and redo stacks of a layout or guide, shown on the left controller. In a session they mirror the
// presenter's. Main thread.
class UndoManager : public engine::Object, public IUndoActionHandler {
 public:
  using Stack = std::vector<std::shared_ptr<IUndoAction>>;  // the top is last
  static UndoManager& Instance();

  engine::Event<> AdditionalUndoHandlingActions;  // before an undo, and before undoing all
  engine::Event<> AdditionalRedoHandlingActions;
  engine::Event<> OnCompleteHandlingActions;      // after each of the three
  std::function<engine::Task<>()> UndoAllAction;  // puts the layout back as it was loaded

  void Activate();    // allows undo and takes the controller's overlay
  void Deactivate();  // forgets all records
  void SetOverlayDisplay(bool state);
  // Allows or suspends undo and redo. With `forceState` the overlay is shown in place of another tool's.
  void SetState(bool isActive, bool forceState);
  void SetIsIgnoringActiveStateChanges(bool isIgnoring);
  void SetIsIgnoringMoveActions(bool isIgnoring);
  bool IsIgnoringMoveActions() const { return isIgnoringMoveActions_; }

  bool CanUndo() const { return isActive_ && NextOf(actionHistory_); }
  bool CanRedo() const { return isActive_ && NextOf(redoActions_); }
  const Stack& UndoStack() const { return actionHistory_; }
  const Stack& RedoStack() const { return redoActions_; }
  void Record(std::shared_ptr<IUndoAction> action);  // of an edit that this user has made: adds and publishes it
  void Add(std::shared_ptr<IUndoAction> record);     // also empties the redo stack
  void AddToRedo(std::shared_ptr<IUndoAction> record);
  // The records of its moves end when it gets another parent: their poses are local. For guides, which nobody shares.
  void ForgetMovesOf(const engine::SceneObject& object);
  // If the previous step restored a model that is still loading, these wait until it is there, as they may act on it.
  void Undo() { Request(Step::Undo); }
  void Redo() { Request(Step::Redo); }
  void UndoAll();
  engine::Task<> UndoAllAsync();  // does nothing without an UndoAllAction
  bool IsUndoingAll() const { return undoingAll_.IsRunning(); }

  // Nobody can undo the removal of a scan, so the record of its adding lapses.
  void RemovedForGood(int scanId);
  bool IsRemovedForGood(int scanId) const;

  // The component's group at this point between the two stacks, if one of their records tells.
  std::optional<int> RecordedGroup(int instanceId) const;
  std::optional<engine::Pose> RecordedPlace(int instanceId) const;  // the same for where it stands
  // Since the layout was opened. All went back to the version that the presenter had opened, perhaps a later one.
  bool HasUndoneAll() const { return hasUndoneAll_; }

  // The objects that records act on; none when there is no such one.
  engine::SceneObject* GetTransform(int instanceId);
  engine::SceneObject* GetTransform(const std::string& fullPath);
  void SetTransform(int instanceId, engine::SceneObject* transform) { transforms_[instanceId] = transform; }
  void SetTransform(const std::string& fullPath, engine::SceneObject* transform) {
    sceneryTransforms_[fullPath] = transform;
  }

  // IUndoActionHandler (UndoManagerNetworked.cpp) ---------------------------------------------------------
  void SetActiveState(bool) override {}
  void NetworkedAdd(int instanceID, engine::Guid modelGuid, engine::Vec3 position, engine::Quat rotation,
                    bool isComponent, const std::vector<engine::Guid>& additiveExperiences, bool isRedoAction) override;
  void NetworkedAddPosed(int instanceID, const std::string& poseableName, engine::Vec3 position, engine::Quat rotation,
                         bool isComponent, bool isRedoAction) override;
  void NetworkedAddPointCloud(int instanceId, engine::Guid id, uint32_t readOneInEvery, bool isRedoAction) override;
  void NetworkedDelete(int instanceID, engine::Guid modelGuid, engine::Vec3 position, engine::Quat rotation,
                       bool isComponent, const std::vector<engine::Guid>& additiveExperiences,
                       bool isRedoAction) override;
  void NetworkedDeletePosed(int instanceID, const std::string& poseableName, engine::Vec3 position,
                            engine::Quat rotation, bool isComponent, bool isRedoAction) override;
  void NetworkedLock(int instanceID, bool isRedoAction) override;
  void NetworkedUnlock(int instanceID, bool isRedoAction) override;
  void NetworkedGroup(int instanceID, int previousGroupIndex, int newGroupIndex, bool isRedoAction) override;
  void NetworkedUngroup(int instanceID, const std::string& nodeName, bool isRedoAction) override;
  void NetworkedMove(int instanceID, engine::Vec3 undoPosition, engine::Quat undoRotation, engine::Vec3 redoPosition,
                     engine::Quat redoRotation, bool isRedoAction) override;
  void NetworkedMoveMulti(int instanceID, const MovePoses& poses, bool isRedoAction) override;
  void NetworkedMoveScenery(const std::string& sceneryPath, engine::Vec3 undoPosition, engine::Quat undoRotation,
                            engine::Vec3 redoPosition, engine::Quat redoRotation, bool isRedoAction) override;
  void NetworkedMultiModelMove(std::span<const int> instanceIDs, const MovePoses& poses, bool isRedoAction) override;
  void NetworkedUndo() override;
  void NetworkedRedo() override;
  void NetworkedUndoAll() override;

  // No caller yet.
  std::vector<engine::SceneObject*> GetTransforms(int instanceId);
  void NetworkedDeletePointCloud(int instanceId, engine::Guid id, uint32_t readOneInEvery, bool isRedoAction);

 private:
  enum class Step { Undo, Redo };

  UndoManager() = default;
  void Push(std::shared_ptr<IUndoAction> record, bool isRedoAction);
  void MoveTop(Stack& from, Stack& to);
  static IUndoAction* NextOf(const Stack& stack);  // the uppermost record that has not lapsed
  void Request(Step step);
  bool MustWait(Step step);
  engine::Routine RunWaitingSteps();
  void Run(Step step);
  static void Tell(Step step);
  void FinishStep();
  void ShowAvailability(bool canUndo, bool canRedo);

  Stack actionHistory_, redoActions_;
  IUndoAction::Places places_;  // kept after the records are gone, until all is undone
  bool hasUndoneAll_ = false;
  std::unordered_map<std::string, engine::Ref<engine::SceneObject>> sceneryTransforms_;
  std::unordered_map<int, engine::Ref<engine::SceneObject>> transforms_;
  engine::Ref<ControllerOverlayViewModel> controller_;
  std::set<int> removedForGood_;
  std::deque<Step> waitingSteps_;
  engine::RoutineHandle waiting_, undoingAll_;
  bool lastStepLoads_ = false;
  bool isActive_ = false;
  bool isIgnoringActiveStateChanges_ = false;
  bool isIgnoringMoveActions_ = false;
};

}  // namespace brindlow
