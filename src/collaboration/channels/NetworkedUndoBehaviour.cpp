/*
 * Turns undo bookkeeping into typed records, sends them as bytes and replays received ones on the
 * action handler. Outgoing calls fill a record that SendRecord writes out under the type's own
 * action id; Undo, Redo and UndoAll go without a payload. Incoming bytes pass through
 * ProcessNetworkedMessage, which reads the record for the given type and lets Mirror choose the
 * handler call. LoadState uses the same method for stored stacks, which come as a counted undo
 * block followed by a redo block.
 */
#include "collaboration/channels/NetworkedUndoBehaviour.h"

#include "engine/data/DataError.h"
#include "layout/editing/LayoutBehaviour.h"
#include "protocol/records/UndoRecords.h"
#include "web/PreferenceManager.h"

namespace brindlow {

using engine::Guid;
using engine::Quat;
using engine::Vec3;
namespace record = undo_record;

namespace {

// Gathers entry i of the four parallel lists into one value. at() throws std::out_of_range if one
// of the lists is too short.
record::Poses PosesAt(const MovePoses& lists, size_t i) {
  return {lists.undoPositions.at(i), lists.undoRotations.at(i), lists.redoPositions.at(i), lists.redoRotations.at(i)};
}

// The reverse of PosesAt. Pushing to all four lists each time keeps them equally long, so one
// index fits them all.
void Append(MovePoses& lists, const record::Poses& poses) {
  lists.undoPositions.push_back(poses.undoPosition);
  lists.undoRotations.push_back(poses.undoRotation);
  lists.redoPositions.push_back(poses.redoPosition);
  lists.redoRotations.push_back(poses.redoRotation);
}

// Hands a record to the undo manager.
struct Mirror {
  // Held by reference, so a Mirror must not outlive the handler. ProcessNetworkedMessage makes one
  // for a single visit.
  IUndoActionHandler& stacks;
  // True for records from the redo block of a stored state; live messages pass false.
  bool isRedo;

  void operator()(const record::Add& r) const {
    stacks.NetworkedAdd(r.instance, r.model, r.position, r.rotation, r.isComponent, r.additiveExperiences, isRedo);
  }
  void operator()(const record::Delete& r) const {
    stacks.NetworkedDelete(r.instance, r.model, r.position, r.rotation, r.isComponent, r.additiveExperiences, isRedo);
  }
  void operator()(const record::AddPosed& r) const {
    stacks.NetworkedAddPosed(r.instance, r.modelName, r.position, r.rotation, r.isComponent, isRedo);
  }
  void operator()(const record::DeletePosed& r) const {
    stacks.NetworkedDeletePosed(r.instance, r.modelName, r.position, r.rotation, r.isComponent, isRedo);
  }
  void operator()(const record::AddPointCloud& r) const {
    // The record holds an int and the handler takes 16 bits; values from 0 to 65535 pass
    // unchanged.
    stacks.NetworkedAddPointCloud(r.instance, r.cloud, static_cast<uint16_t>(r.readOneInEvery), isRedo);
  }
  void operator()(const record::DeletePointCloud&) const {}  // no client sends it
  void operator()(const record::Lock& r) const { stacks.NetworkedLock(r.instance, isRedo); }
  void operator()(const record::Unlock& r) const { stacks.NetworkedUnlock(r.instance, isRedo); }
  void operator()(const record::Group& r) const {
    stacks.NetworkedGroup(r.instance, r.previousGroup, r.newGroup, isRedo);
  }
  void operator()(const record::Ungroup& r) const { stacks.NetworkedUngroup(r.instance, r.nodeName, isRedo); }
  void operator()(const record::Move& r) const {
    const record::Poses& p = r.poses;
    stacks.NetworkedMove(r.instance, p.undoPosition, p.undoRotation, p.redoPosition, p.redoRotation, isRedo);
  }
  void operator()(const record::MoveScenery& r) const {
    const record::Poses& p = r.poses;
    stacks.NetworkedMoveScenery(r.path, p.undoPosition, p.undoRotation, p.redoPosition, p.redoRotation, isRedo);
  }
  void operator()(const record::MoveMulti& r) const {
    MovePoses lists;
    // Records keep the four values of a pose together, the handler wants them in separate lists.
    // Two poses become four lists of two entries each.
    for (const record::Poses& poses : r.poses) Append(lists, poses);
    stacks.NetworkedMoveMulti(r.instance, lists, isRedo);
  }
  void operator()(const record::MultiModelMove& r) const {
    // Filled in step with the lists, so instances[i] belongs to entry i of each of them.
    std::vector<int> instances;
    MovePoses lists;
    for (const record::Move& move : r.moves) {
      instances.push_back(move.instance);
      Append(lists, move.poses);
    }
    stacks.NetworkedMultiModelMove(instances, lists, isRedo);
  }
  // These three act on the stacks themselves and add no entry, so they have no use for isRedo.
  void operator()(record::Undo) const { stacks.NetworkedUndo(); }
  void operator()(record::Redo) const { stacks.NetworkedRedo(); }
  void operator()(record::UndoAll) const { stacks.NetworkedUndoAll(); }
};

}  // namespace

void NetworkedUndoBehaviour::OnWake() {
  Channel::OnWake();
  ApplicationManager::Instance().SetUndoActionListener(this);
}

void NetworkedUndoBehaviour::Add(int instanceID, Guid modelGuid, Vec3 position, Quat rotation, bool isComponent,
                                 const std::vector<Guid>& additiveExperiences) {
  // The values are matched to the fields of the record by position, here and in the methods below,
  // so their order has to follow the record's declaration.
  SendRecord(record::Add{instanceID, modelGuid, position, rotation, isComponent, additiveExperiences});
}

void NetworkedUndoBehaviour::AddPosed(int instanceID, const std::string& poseableName, Vec3 position, Quat rotation,
                                      bool isComponent) {
  SendRecord(record::AddPosed{instanceID, poseableName, position, rotation, isComponent});
}

void NetworkedUndoBehaviour::AddPointCloud(int instanceId, Guid id, uint32_t readOneInEvery) {
  // Stored as an int in the record; Mirror narrows it to 16 bits on the receiving side.
  SendRecord(record::AddPointCloud{instanceId, id, static_cast<int>(readOneInEvery)});
}

void NetworkedUndoBehaviour::Delete(int instanceID, Guid modelGuid, Vec3 position, Quat rotation, bool isComponent,
                                    const std::vector<Guid>& additiveExperiences) {
  SendRecord(record::Delete{instanceID, modelGuid, position, rotation, isComponent, additiveExperiences});
}

void NetworkedUndoBehaviour::DeletePosed(int instanceID, const std::string& poseableName, Vec3 position, Quat rotation,
                                         bool isComponent) {
  SendRecord(record::DeletePosed{instanceID, poseableName, position, rotation, isComponent});
}

void NetworkedUndoBehaviour::Lock(int instanceID) {
  SendRecord(record::Lock{instanceID});
}

void NetworkedUndoBehaviour::Unlock(int instanceID) {
  SendRecord(record::Unlock{instanceID});
}

void NetworkedUndoBehaviour::Group(int instanceID, int previousGroupIndex, int newGroupIndex) {
  SendRecord(record::Group{instanceID, previousGroupIndex, newGroupIndex});
}

void NetworkedUndoBehaviour::Ungroup(int instanceID, const std::string& nodeName) {
  SendRecord(record::Ungroup{instanceID, nodeName});
}

void NetworkedUndoBehaviour::Move(int instanceID, Vec3 undoPosition, Quat undoRotation, Vec3 redoPosition,
                                  Quat redoRotation) {
  SendRecord(record::Move{instanceID, {undoPosition, undoRotation, redoPosition, redoRotation}});
}

void NetworkedUndoBehaviour::MoveMulti(int instanceID, const MovePoses& poses) {
  record::MoveMulti move{instanceID};
  // The length of undoPositions decides how many poses are sent, so the other three lists must be
  // at least as long.
  for (size_t i = 0; i < poses.undoPositions.size(); ++i) move.poses.push_back(PosesAt(poses, i));
  SendRecord(move);
}

void NetworkedUndoBehaviour::MoveScenery(const std::string& sceneryPath, Vec3 undoPosition, Quat undoRotation,
                                         Vec3 redoPosition, Quat redoRotation) {
  SendRecord(record::MoveScenery{sceneryPath, {undoPosition, undoRotation, redoPosition, redoRotation}});
}

void NetworkedUndoBehaviour::MultiModelMove(std::span<const int> instanceIDs, const MovePoses& poses) {
  record::MultiModelMove move;
  // Here the number of instances decides, and pose i goes with instanceIDs[i]. With three ids,
  // each list needs at least three entries.
  for (size_t i = 0; i < instanceIDs.size(); ++i) move.moves.push_back({instanceIDs[i], PosesAt(poses, i)});
  SendRecord(move);
}

void NetworkedUndoBehaviour::Undo() {
  // The action id says everything, so no payload is sent.
  Send(&Relay::ByteArrayActionServerRpc, 0, UndoActionType::Undo, std::nullopt);
}

void NetworkedUndoBehaviour::Redo() {
  Send(&Relay::ByteArrayActionServerRpc, 0, UndoActionType::Redo, std::nullopt);
}

void NetworkedUndoBehaviour::UndoAll() {
  Send(&Relay::ByteArrayActionServerRpc, 0, UndoActionType::UndoAll, std::nullopt);
}

template <class Record>
void NetworkedUndoBehaviour::SendRecord(const Record& record) {
  // The id is taken from the record's type, so the id and the layout of the bytes cannot be paired
  // wrongly by a caller.
  StateWriter writer;
  writer.Write(record);
  Send(&Relay::ByteArrayActionServerRpc, 0, Record::kType, writer.Take());
}

// Receiving -------------------------------------------------------------------------------------------

void NetworkedUndoBehaviour::PerformByteArrayAction(int, int actionId, const engine::Bytes& payload) {
  // The payload is captured by value, so the lambda has its own bytes to read whenever Deliver
  // runs it.
  Deliver([=, this] {
    try {
      StateReader reader(payload);
      // Live messages carry their type in the action id, so the payload starts directly with the
      // record.
      ProcessNetworkedMessage(UndoActionType{actionId}, reader, false);
    } catch (const engine::DataError&) {
      if (payload.empty() && PreferenceManager::Instance().IsVerboseDebug())
        engine::Log::Warning("Undo: ignoring request as array is empty");
    }
  });
}

void NetworkedUndoBehaviour::ProcessNetworkedMessage(UndoActionType type, StateReader& reader, bool isRedoAction) {
  // The record is read before the handler is tested, so the reader moves past it even when there
  // is no handler. LoadState depends on this to find the next record.
  const auto record = record::Read(reader, static_cast<int>(type));
  if (record && actionHandler_) std::visit(Mirror{*actionHandler_, isRedoAction}, *record);
}

std::vector<record::Any> NetworkedUndoBehaviour::WaitingRecords() const {
  std::vector<record::Any> records;
  try {
    // A reader of its own, so looking at the waiting records does not move the reader that
    // LoadState gets.
    StateReader reader(State());
    // Reads just the first block, which is the undo stack. With a count of 2, two records, a count
    // of 1 and one more record, the first two are returned. An empty state counts as 0.
    for (int left = reader.IsAtEnd() ? 0 : reader.ReadInt16(); left > 0; --left)
      if (auto next = record::ReadTyped(reader)) records.push_back(std::move(*next));
  } catch (const engine::DataError&) {  // the replay reports it
  }
  // After a read error this still holds the records that were read before it.
  return records;
}

bool NetworkedUndoBehaviour::IsReadyForReplay() const {
  // Holds the replay back while the layout is still processing actions. If there is no layout
  // instance, the channel's own condition decides alone.
  return Channel::IsReadyForReplay() &&
         !(LayoutBehaviour::Instance && LayoutBehaviour::Instance->IsProcessingActions());
}

engine::Task<> NetworkedUndoBehaviour::LoadState(StateReader& reader) {
  // Awaited after each record in place of a whole frame, so a long stack need not cost one frame
  // per record.
  engine::TimeSlice slice(kSliceMilliseconds);
  // The first pass reads the undo block; the loop step then sets isRedoBlock, so what follows
  // counts as redo. Counts of 2 and 1 give two calls with false and then one with true.
  for (bool isRedoBlock = false; !reader.IsAtEnd(); isRedoBlock = true) {
    for (int left = reader.ReadInt16(); left > 0; --left) {
      // In stored state a byte in front of each record names its type. It is read before the call,
      // so the reader then stands at the start of the record.
      ProcessNetworkedMessage(UndoActionType{reader.ReadByte()}, reader, isRedoBlock);
      co_await slice;
    }
  }
}

}  // namespace brindlow
