// The presenter's records, mirrored: they are pushed and moved between the stacks, but never run.
#include "engine/core/Log.h"
#include "layoutmodel/undo/EditActions.h"
#include "layoutmodel/undo/GroupingAction.h"
#include "layoutmodel/undo/MoveActions.h"
#include "layoutmodel/undo/UndoManager.h"

namespace brindlow {

using engine::Guid;
using engine::Quat;
using engine::Vec3;
using std::make_shared;

// The two ways differ in more than the stack. Add also empties the redo stack and drops waiting
// steps, while AddToRedo leaves both alone. Whoever sends both stacks must therefore send the undo
// records first, or each later one would wipe out the redo records that had arrived.
void UndoManager::Push(std::shared_ptr<IUndoAction> record, bool isRedoAction) {
  if (isRedoAction)
    AddToRedo(std::move(record));
  else
    Add(std::move(record));
}

void UndoManager::NetworkedAdd(int instanceID, Guid modelGuid, Vec3 position, Quat rotation, bool isComponent,
                               const std::vector<Guid>& additiveExperiences, bool isRedoAction) {
  Push(make_shared<AddAction>(instanceID, modelGuid, position, rotation, isComponent, additiveExperiences),
       isRedoAction);
}

void UndoManager::NetworkedAddPosed(int instanceID, const std::string& poseableName, Vec3 position, Quat rotation,
                                    bool isComponent, bool isRedoAction) {
  Push(make_shared<AddPosedAction>(instanceID, poseableName, position, rotation, isComponent), isRedoAction);
}

void UndoManager::NetworkedAddPointCloud(int instanceId, Guid id, uint32_t readOneInEvery, bool isRedoAction) {
  Push(make_shared<AddPointCloudAction>(instanceId, id, readOneInEvery), isRedoAction);
}

void UndoManager::NetworkedDelete(int instanceID, Guid modelGuid, Vec3 position, Quat rotation, bool isComponent,
                                  const std::vector<Guid>& additiveExperiences, bool isRedoAction) {
  Push(make_shared<DeleteAction>(instanceID, modelGuid, position, rotation, isComponent, additiveExperiences),
       isRedoAction);
}

void UndoManager::NetworkedDeletePosed(int instanceID, const std::string& poseableName, Vec3 position, Quat rotation,
                                       bool isComponent, bool isRedoAction) {
  Push(make_shared<DeletePosedAction>(instanceID, poseableName, position, rotation, isComponent), isRedoAction);
}

void UndoManager::NetworkedDeletePointCloud(int instanceId, Guid id, uint32_t readOneInEvery, bool isRedoAction) {
  Push(make_shared<DeletePointCloudAction>(instanceId, id, readOneInEvery), isRedoAction);
}

void UndoManager::NetworkedLock(int instanceID, bool isRedoAction) {
  Push(make_shared<LockAction>(instanceID), isRedoAction);
}

void UndoManager::NetworkedUnlock(int instanceID, bool isRedoAction) {
  Push(make_shared<UnlockAction>(instanceID), isRedoAction);
}

// Both indices are needed because RecordedGroup answers with the new one while the record is on
// the undo stack, and with the previous one while it is on the redo stack.
void UndoManager::NetworkedGroup(int instanceID, int previousGroupIndex, int newGroupIndex, bool isRedoAction) {
  Push(make_shared<GroupingAction>(instanceID, previousGroupIndex, newGroupIndex), isRedoAction);
}

void UndoManager::NetworkedUngroup(int instanceID, const std::string& nodeName, bool isRedoAction) {
  Push(make_shared<UngroupAction>(instanceID, nodeName), isRedoAction);
}

// The undo pose comes before the redo pose. Both have the same types, so swapping them would
// compile and reverse the step.
void UndoManager::NetworkedMove(int instanceID, Vec3 undoPosition, Quat undoRotation, Vec3 redoPosition,
                                Quat redoRotation, bool isRedoAction) {
  Push(make_shared<MoveAction>(instanceID, undoPosition, undoRotation, redoPosition, redoRotation), isRedoAction);
}

void UndoManager::NetworkedMoveMulti(int instanceID, const MovePoses& poses, bool isRedoAction) {
  Push(make_shared<MoveMultiAction>(instanceID, poses), isRedoAction);
}

// Scenery is known by its path instead of an instance id. The overload of GetTransform that takes
// a string finds such objects.
void UndoManager::NetworkedMoveScenery(const std::string& sceneryPath, Vec3 undoPosition, Quat undoRotation,
                                       Vec3 redoPosition, Quat redoRotation, bool isRedoAction) {
  Push(make_shared<MoveSceneryAction>(sceneryPath, undoPosition, undoRotation, redoPosition, redoRotation),
       isRedoAction);
}

// The lists run in parallel: with the ids 7 and 9, entry 1 of each list of poses belongs to 9.
void UndoManager::NetworkedMultiModelMove(std::span<const int> instanceIDs, const MovePoses& poses, bool isRedoAction) {
  std::vector<UndoRedoModelStruct> models;
  // Has to be checked before the loop, which uses the length of the ids to index the other four
  // lists.
  if (poses.AllHaveLength(instanceIDs.size())) {
    for (size_t i = 0; i < instanceIDs.size(); ++i)
      models.push_back({instanceIDs[i],
                        {poses.undoPositions[i], poses.undoRotations[i]},
                        {poses.redoPositions[i], poses.redoRotations[i]}});
  } else {
    engine::Log::Warning("A shared move has lists of different lengths; it is kept as an empty step");
  }
  // Pushed even when it is empty. Steps arrive without naming a record, so if the presenter had
  // three records and this stack two, each later undo would move the wrong one.
  Push(make_shared<MultiModelMoveAction>(models, true), isRedoAction);
}

// Moves exactly one record, lapsed or not, because Run tells the listener once for each record it
// moves. With an empty stack nothing happens.
void UndoManager::NetworkedUndo() {
  MoveTop(actionHistory_, redoActions_);
}

// The counterpart of NetworkedUndo, with the same count of one record a call.
void UndoManager::NetworkedRedo() {
  MoveTop(redoActions_, actionHistory_);
}

void UndoManager::NetworkedUndoAll() {
  while (!actionHistory_.empty()) MoveTop(actionHistory_, redoActions_);
  // Cleared after the loop, since MoveTop notes places for each record it moves. The loop takes
  // the newest first, so A, B, C end up with A on top of the redo stack, the next to be redone.
  places_.clear();
  hasUndoneAll_ = true;
}

}  // namespace brindlow
