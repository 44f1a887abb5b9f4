// How the presenter's undo stacks are mirrored in a session: records travel as copies that are pushed but not run.
// Poses are local.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "engine/data/Guid.h"
#include "engine/math/Types.h"

namespace brindlow {

// The four lists of a move of several objects, all of one length.
struct MovePoses {
  // Index i in each list belongs to the same object. Nothing in the struct enforces equal lengths.
  std::vector<engine::Vec3> undoPositions;
  std::vector<engine::Quat> undoRotations;
  std::vector<engine::Vec3> redoPositions;
  std::vector<engine::Quat> redoRotations;

  // Lets a receiver check the lists before it indexes them together, for example against the
  // number of ids. With three ids and only two redo rotations it is false; four empty lists pass
  // for 0.
  bool AllHaveLength(size_t count) const {
    return undoPositions.size() == count && undoRotations.size() == count && redoPositions.size() == count &&
           redoRotations.size() == count;
  }
};

// Implemented by UndoManager. With `isRedoAction` the record goes onto the redo stack.
class IUndoActionHandler {
 public:
  virtual ~IUndoActionHandler() = default;

  virtual void SetActiveState(bool isActive) = 0;
  // The values up to the flag are those of AddAction's constructor in the same order, so the
  // record can be built again from them.
  virtual void NetworkedAdd(int instanceID, engine::Guid modelGuid, engine::Vec3 position, engine::Quat rotation,
                            bool isComponent, const std::vector<engine::Guid>& additiveExperiences,
                            bool isRedoAction) = 0;
  // Has the name of the poseable where NetworkedAdd has a model id, and no additive experiences,
  // just as AddPosedAction does.
  virtual void NetworkedAddPosed(int instanceID, const std::string& poseableName, engine::Vec3 position,
                                 engine::Quat rotation, bool isComponent, bool isRedoAction) = 0;
  virtual void NetworkedAddPointCloud(int instanceId, engine::Guid id, uint32_t readOneInEvery, bool isRedoAction) = 0;
  // An id alone would not do: undoing a delete adds the component again, which takes its model,
  // pose and experiences.
  virtual void NetworkedDelete(int instanceID, engine::Guid modelGuid, engine::Vec3 position, engine::Quat rotation,
                               bool isComponent, const std::vector<engine::Guid>& additiveExperiences,
                               bool isRedoAction) = 0;
  // Carries the name and pose for the same reason, as its undo is AddPosedAction::Redo.
  virtual void NetworkedDeletePosed(int instanceID, const std::string& poseableName, engine::Vec3 position,
                                    engine::Quat rotation, bool isComponent, bool isRedoAction) = 0;
  // The id is enough here, since locking and unlocking restore nothing else.
  virtual void NetworkedLock(int instanceID, bool isRedoAction) = 0;
  virtual void NetworkedUnlock(int instanceID, bool isRedoAction) = 0;
  // Both indexes are needed, the previous one for undo and the new one for redo; -1 is no group.
  virtual void NetworkedGroup(int instanceID, int previousGroupIndex, int newGroupIndex, bool isRedoAction) = 0;
  virtual void NetworkedUngroup(int instanceID, const std::string& nodeName, bool isRedoAction) = 0;
  // Carries both ends of the move, so the copy need not take its redo pose from where the object
  // happens to be.
  virtual void NetworkedMove(int instanceID, engine::Vec3 undoPosition, engine::Quat undoRotation,
                             engine::Vec3 redoPosition, engine::Quat redoRotation, bool isRedoAction) = 0;
  // One id for all the poses, unlike NetworkedMultiModelMove, which has an id for each.
  virtual void NetworkedMoveMulti(int instanceID, const MovePoses& poses, bool isRedoAction) = 0;
  // The part is named by its path, since MoveSceneryAction finds its object by that and not by an
  // id.
  virtual void NetworkedMoveScenery(const std::string& sceneryPath, engine::Vec3 undoPosition,
                                    engine::Quat undoRotation, engine::Vec3 redoPosition, engine::Quat redoRotation,
                                    bool isRedoAction) = 0;
  // instanceIDs[i] goes with index i of each list, so the lists must be as long as the span. The
  // span doesn't own the ids: copy them to keep them after the call.
  virtual void NetworkedMultiModelMove(std::span<const int> instanceIDs, const MovePoses& poses, bool isRedoAction) = 0;
  // The steps carry no record, so they rely on the stacks holding the same records in the same
  // order on both sides.
  virtual void NetworkedUndo() = 0;
  virtual void NetworkedRedo() = 0;
  virtual void NetworkedUndoAll() = 0;
};

// Sends records and steps to the other users: ApplicationManager::UndoActionListener, none outside a session.
class IUndoActionListener {
 public:
  virtual ~IUndoActionListener() = default;

  virtual void SetActionHandler(IUndoActionHandler* handler) = 0;
  // The record's NetworkUndoAction calls this with its whole content. These calls have no flag for
  // the redo stack, unlike their Networked counterparts above.
  virtual void Add(int instanceID, engine::Guid modelGuid, engine::Vec3 position, engine::Quat rotation,
                   bool isComponent, const std::vector<engine::Guid>& additiveExperiences) = 0;
  virtual void AddPosed(int instanceID, const std::string& poseableName, engine::Vec3 position, engine::Quat rotation,
                        bool isComponent) = 0;
  // Has no deleting counterpart: DeletePointCloudAction publishes nothing.
  virtual void AddPointCloud(int instanceId, engine::Guid id, uint32_t readOneInEvery) = 0;
  // Takes the same values as Add, because a DeleteAction is built from the same fields.
  virtual void Delete(int instanceID, engine::Guid modelGuid, engine::Vec3 position, engine::Quat rotation,
                      bool isComponent, const std::vector<engine::Guid>& additiveExperiences) = 0;
  virtual void DeletePosed(int instanceID, const std::string& poseableName, engine::Vec3 position,
                           engine::Quat rotation, bool isComponent) = 0;
  virtual void Lock(int instanceID) = 0;
  virtual void Unlock(int instanceID) = 0;
  virtual void Group(int instanceID, int previousGroupIndex, int newGroupIndex) = 0;
  virtual void Ungroup(int instanceID, const std::string& nodeName) = 0;
  // Gets both poses of the single move in a MoveAction, undo first.
  virtual void Move(int instanceID, engine::Vec3 undoPosition, engine::Quat undoRotation, engine::Vec3 redoPosition,
                    engine::Quat redoRotation) = 0;
  // The lists may hold several poses, although they share one id.
  virtual void MoveMulti(int instanceID, const MovePoses& poses) = 0;
  virtual void MoveScenery(const std::string& sceneryPath, engine::Vec3 undoPosition, engine::Quat undoRotation,
                           engine::Vec3 redoPosition, engine::Quat redoRotation) = 0;
  // MultiModelMoveAction passes a view of its own id list and temporary pose lists, so an
  // implementation that sends later must copy both.
  virtual void MultiModelMove(std::span<const int> instanceIDs, const MovePoses& poses) = 0;
  virtual void Undo() = 0;
  virtual void Redo() = 0;
  virtual void UndoAll() = 0;
};

}  // namespace brindlow
