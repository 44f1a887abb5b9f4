/*
 * Puts objects at the poses recorded before or after a move. BaseMoveAction walks moves_ for both
 * directions, while its subclasses tell which object belongs to each index: by instance id, by
 * full path or by a parallel list of ids. Objects are looked up at each step, and one that isn't
 * found is passed over. The redo poses may come later than the undo poses, and redoEstablished_
 * tells whether they can be used.
 */
#include "layoutmodel/undo/MoveActions.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/SceneUpdates.h"
#include "layoutmodel/undo/UndoManager.h"

namespace brindlow {

using engine::Quat;
using engine::SceneObject;
using engine::Vec3;

void BaseMoveAction::Undo() {
  // Must come before Apply, which moves the objects away from the poses to be saved. The other way
  // round, redo would lead to the undo pose.
  if (!redoEstablished_) SetRedoPosition();
  Apply(&Move::undo);
}

void BaseMoveAction::Redo() {
  // Until the redo poses are set, they hold only default values, which would send the objects to a
  // place where they never were.
  if (redoEstablished_) Apply(&Move::redo);
}

void BaseMoveAction::SetRedoPosition() {
  for (size_t i = 0; i < moves_.size(); ++i) {
    const SceneObject* target = Target(i);
    // A missing object gets its undo pose for redo too, so if it is back by then, redo doesn't
    // throw it to a default pose.
    moves_[i].redo = target ? engine::Pose{target->LocalPosition(), target->LocalRotation()} : moves_[i].undo;
  }
  redoEstablished_ = true;
}

// Compares addresses with the objects found now, so an object made again under the same id or path
// matches.
bool BaseMoveAction::Moves(const SceneObject& object) const {
  for (size_t i = 0; i < moves_.size(); ++i)
    if (Target(i) == &object) return true;
  return false;
}

// The pointer to member picks the undo or the redo pose, so both directions share one loop.
void BaseMoveAction::Apply(engine::Pose Move::*which) const {
  for (size_t i = 0; i < moves_.size(); ++i) {
    SceneObject* target = Target(i);
    if (!target) continue;
    const engine::Pose& pose = moves_[i].*which;
    // A component takes the pose through its own methods, and UpdateTransform follows only once
    // the new pose is set. Other objects are set directly.
    if (auto* component = target->Get<ComponentInstance>()) {
      component->SetLocalPose(pose);
      component->UpdateTransform();
    } else {
      target->SetLocalPose(pose.position, pose.rotation);
    }
    // Comes after the pose is set, so that the refresh sees the new position. MoveSceneryAction
    // and MoveMultiAction opt out.
    if (RefreshesNavigation()) SceneUpdates::MeshesMoved(*target);
  }
}

void BaseMoveAction::NotePlaces(Places& places, bool isUndone) const {
  // A move without redo poses can't tell where it ends, so it leaves the entries of earlier
  // records as they are.
  if (!isUndone && !redoEstablished_) return;
  // Objects without an id are skipped. If an id occurs twice, its last pose stays.
  for (size_t i = 0; i < moves_.size(); ++i)
    if (const std::optional<int> id = TargetId(i)) places[*id] = isUndone ? moves_[i].undo : moves_[i].redo;
}

bool BaseMoveAction::NetworkUndoActionBlocked() const {
  return UndoManager::Instance().IsIgnoringMoveActions();
}

// While moves are ignored, the record isn't sent at all; there is only a warning in the log.
void BaseMoveAction::NetworkUndoAction(IUndoActionListener& listener) const {
  if (NetworkUndoActionBlocked())
    engine::Log::Warning("NetworkUndoAction for {} was called when NetworkUndoAction is blocked", TypeName());
  else
    Publish(listener);
}

// Splits the moves into four lists in which index i is the same object. One loop fills them all,
// so they have equal lengths.
MovePoses BaseMoveAction::Poses() const {
  MovePoses poses;
  for (const Move& move : moves_) {
    poses.undoPositions.push_back(move.undo.position);
    poses.undoRotations.push_back(move.undo.rotation);
    poses.redoPositions.push_back(move.redo.position);
    poses.redoRotations.push_back(move.redo.rotation);
  }
  return poses;
}

SingleMoveAction::SingleMoveAction(Vec3 undoPosition, Quat undoRotation) {
  // Adds the only move, which is why the single moves may use moves_[0] unchecked. The redo pose
  // stays unset until SetRedoPosition.
  moves_.push_back({.undo = {undoPosition, undoRotation}});
}

void SingleMoveAction::SetRedoPosition(Vec3 position, Quat rotation) {
  moves_[0].redo = {position, rotation};
  redoEstablished_ = true;
}

// MoveAction ------------------------------------------------------------------------------------

MoveAction::MoveAction(int instanceId, Vec3 undoPosition, Quat undoRotation)
    : SingleMoveAction(undoPosition, undoRotation), instanceId_(instanceId) {}

MoveAction::MoveAction(int instanceId, Vec3 undoPosition, Quat undoRotation, Vec3 redoPosition, Quat redoRotation)
    : MoveAction(instanceId, undoPosition, undoRotation) {
  SetRedoPosition(redoPosition, redoRotation);
}

SceneObject* MoveAction::Target(size_t) const {
  return UndoManager::Instance().GetTransform(instanceId_);
}

void MoveAction::Publish(IUndoActionListener& listener) const {
  const auto& [undo, redo] = moves_[0];
  listener.Move(instanceId_, undo.position, undo.rotation, redo.position, redo.rotation);
}

// MoveSceneryAction -------------------------------------------------------------------------------

MoveSceneryAction::MoveSceneryAction(std::string fullPath, Vec3 undoPosition, Quat undoRotation)
    : SingleMoveAction(undoPosition, undoRotation), fullPath_(std::move(fullPath)) {}

MoveSceneryAction::MoveSceneryAction(std::string fullPath, Vec3 undoPosition, Quat undoRotation, Vec3 redoPosition,
                                     Quat redoRotation)
    : MoveSceneryAction(std::move(fullPath), undoPosition, undoRotation) {
  SetRedoPosition(redoPosition, redoRotation);
}

SceneObject* MoveSceneryAction::Target(size_t) const {
  return UndoManager::Instance().GetTransform(fullPath_);
}

// The id comes from the object now at the path, so there is none if the part is gone or isn't a
// component.
std::optional<int> MoveSceneryAction::TargetId(size_t move) const {
  const SceneObject* part = Target(move);
  const auto* component = part ? part->Get<ComponentInstance>() : nullptr;
  return component ? std::optional(component->InstanceId()) : std::nullopt;
}

void MoveSceneryAction::Publish(IUndoActionListener& listener) const {
  const auto& [undo, redo] = moves_[0];
  listener.MoveScenery(fullPath_, undo.position, undo.rotation, redo.position, redo.rotation);
}

// MoveMultiAction ---------------------------------------------------------------------------------

MoveMultiAction::MoveMultiAction(int instanceId, const std::vector<Vec3>& positions, const std::vector<Quat>& rotations)
    : instanceId_(instanceId) {
  // The shorter list decides: three positions with two rotations give two moves.
  for (size_t i = 0; i < std::min(positions.size(), rotations.size()); ++i)
    moves_.push_back({.undo = {positions[i], rotations[i]}});
}

MoveMultiAction::MoveMultiAction(int instanceId, const MovePoses& poses)
    : MoveMultiAction(instanceId, poses.undoPositions, poses.undoRotations) {
  SetRedoPosition(poses.redoPositions, poses.redoRotations);
}

void MoveMultiAction::SetRedoPosition(const std::vector<Vec3>& positions, const std::vector<Quat>& rotations) {
  // The constructor fixes the number of moves, so poses beyond it are dropped: with one move and
  // three poses, only the first is read.
  for (size_t i = 0; i < std::min({moves_.size(), positions.size(), rotations.size()}); ++i)
    moves_[i].redo = {positions[i], rotations[i]};
  redoEstablished_ = true;
}

SceneObject* MoveMultiAction::Target(size_t move) const {
  // For a later index the null result makes Apply pass over that pose, while Poses still publishes
  // it.
  return move == 0 ? UndoManager::Instance().GetTransform(instanceId_) : nullptr;
}

void MoveMultiAction::Publish(IUndoActionListener& listener) const {
  listener.MoveMulti(instanceId_, Poses());
}

// MultiModelMoveAction ----------------------------------------------------------------------------

MultiModelMoveAction::MultiModelMoveAction(const std::vector<UndoRedoModelStruct>& models, bool redoIncluded) {
  // Both lists grow together, so instanceIds_[i] belongs to moves_[i]. Target and TargetId index
  // by this without a check.
  for (const UndoRedoModelStruct& model : models) {
    instanceIds_.push_back(model.instanceID);
    moves_.push_back({model.undo, model.redo});
  }
  // If false, the redo poses copied above are not used, and the first undo replaces them with
  // where the objects are then.
  redoEstablished_ = redoIncluded;
}

void MultiModelMoveAction::SetRedoPosition(const std::vector<UndoRedoModelStruct>& models) {
  // Matched by index alone; instanceID isn't compared.
  for (size_t i = 0; i < std::min(moves_.size(), models.size()); ++i) moves_[i].redo = models[i].redo;
  redoEstablished_ = true;
}

SceneObject* MultiModelMoveAction::Target(size_t move) const {
  return UndoManager::Instance().GetTransform(instanceIds_[move]);
}

void MultiModelMoveAction::Publish(IUndoActionListener& listener) const {
  listener.MultiModelMove(instanceIds_, Poses());
}

}  // namespace brindlow
