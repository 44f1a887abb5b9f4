/*
 * Declares a channel that mirrors undo entries: each listener override sends one record or
 * command, and received ones are replayed on the action handler. Live messages and stored state
 * share ProcessNetworkedMessage, and the flag given to it tells undo entries from redo entries.
 * WaitingRecords offers a view of the stored undo stack without replaying it.
 */
#pragma once

#include "collaboration/channels/FeatureChannel.h"
#include "layoutmodel/undo/UndoActions.h"
#include "protocol/records/UndoRecords.h"
#include "protocol/UndoActionType.h"

namespace brindlow {

// Keeps everybody's undo and redo stacks like the presenter's. The edits themselves travel on the layout channel.
class NetworkedUndoBehaviour : public FeatureChannel<IUndoActionListener, IUndoActionHandler> {
 public:
  NetworkedUndoBehaviour() : FeatureChannel(NetworkedActionType::Undo) {}

  void Add(int instanceID, engine::Guid modelGuid, engine::Vec3 position, engine::Quat rotation, bool isComponent,
           const std::vector<engine::Guid>& additiveExperiences) override;
  void AddPosed(int instanceID, const std::string& poseableName, engine::Vec3 position, engine::Quat rotation,
                bool isComponent) override;
  void AddPointCloud(int instanceId, engine::Guid id, uint32_t readOneInEvery) override;
  void Delete(int instanceID, engine::Guid modelGuid, engine::Vec3 position, engine::Quat rotation, bool isComponent,
              const std::vector<engine::Guid>& additiveExperiences) override;
  void DeletePosed(int instanceID, const std::string& poseableName, engine::Vec3 position, engine::Quat rotation,
                   bool isComponent) override;
  void Lock(int instanceID) override;
  void Unlock(int instanceID) override;
  void Group(int instanceID, int previousGroupIndex, int newGroupIndex) override;
  void Ungroup(int instanceID, const std::string& nodeName) override;
  void Move(int instanceID, engine::Vec3 undoPosition, engine::Quat undoRotation, engine::Vec3 redoPosition,
            engine::Quat redoRotation) override;
  // The lists in poses are parallel: entry i of each one describes the same move.
  void MoveMulti(int instanceID, const MovePoses& poses) override;
  void MoveScenery(const std::string& sceneryPath, engine::Vec3 undoPosition, engine::Quat undoRotation,
                   engine::Vec3 redoPosition, engine::Quat redoRotation) override;
  // One entry for several models at once; poses needs an entry for each id, in the same order.
  void MultiModelMove(std::span<const int> instanceIDs, const MovePoses& poses) override;
  void Undo() override;
  void Redo() override;
  void UndoAll() override;

  // Processes the record as an undo entry. A payload that cannot be read is dropped without an
  // exception leaving the delivery.
  void PerformByteArrayAction(int modelRef, int actionId, const engine::Bytes& payload) override;
  // The reader must stand at the start of the record, with its type already known. Without a
  // handler the record is read and dropped.
  void ProcessNetworkedMessage(UndoActionType type, StateReader& reader, bool isRedoAction);

  // The undo stack in a state that waits for its replay, the lowest record first.
  std::vector<undo_record::Any> WaitingRecords() const;

 protected:
  void OnWake() override;
  engine::Task<> LoadState(StateReader& reader) override;
  // Adds a condition to the base's: the layout must have finished processing its actions.
  bool IsReadyForReplay() const override;
  engine::LogLevel ChunkLogLevel() const override { return engine::LogLevel::Warning; }

 private:
  // Defined in the source file, so it can be used just there. A Record needs a kType and must be
  // writable by StateWriter.
  template <class Record>
  void SendRecord(const Record& record);
};

}  // namespace brindlow
