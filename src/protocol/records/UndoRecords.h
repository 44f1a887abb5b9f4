// The payloads of the undo channel's actions. Its state has two blocks, the undo stack and the redo stack, each a count
// and that many records with their type bytes, the lowest first.
#pragma once

#include "protocol/StateReader.h"
#include "protocol/StateWriter.h"
#include "protocol/UndoActionType.h"

namespace brindlow::undo_record {

template <UndoActionType kKind>
struct Model {
  static constexpr auto kType = kKind;
  int instance;
  engine::Guid model;
  engine::Vec3 position;
  engine::Quat rotation;
  bool isComponent;
  std::vector<engine::Guid> additiveExperiences;
  STATE_FIELDS(instance, model, position, rotation, isComponent, additiveExperiences)
};
using Add = Model<UndoActionType::Add>;
using Delete = Model<UndoActionType::Delete>;

template <UndoActionType kKind>
struct Figure {
  static constexpr auto kType = kKind;
  int instance;
  std::string modelName;
  engine::Vec3 position;
  engine::Quat rotation;
  bool isComponent;
  STATE_FIELDS(instance, modelName, position, rotation, isComponent)
};
using AddPosed = Figure<UndoActionType::AddPosed>;
using DeletePosed = Figure<UndoActionType::DeletePosed>;

template <UndoActionType kKind>
struct PointCloud {
  static constexpr auto kType = kKind;
  int instance;
  engine::Guid cloud;
  int readOneInEvery;
  STATE_FIELDS(instance, cloud, readOneInEvery)
};
using AddPointCloud = PointCloud<UndoActionType::AddPointCloud>;
using DeletePointCloud = PointCloud<UndoActionType::DeletePointCloud>;

template <UndoActionType kKind>
struct LockChange {
  static constexpr auto kType = kKind;
  int instance;
  STATE_FIELDS(instance)
};
using Lock = LockChange<UndoActionType::Lock>;
using Unlock = LockChange<UndoActionType::Unlock>;

struct Group {
  static constexpr auto kType = UndoActionType::Group;
  int instance, previousGroup, newGroup;
  STATE_FIELDS(instance, previousGroup, newGroup)
};

struct Ungroup {
  static constexpr auto kType = UndoActionType::Ungroup;
  int instance;
  std::string nodeName;
  STATE_FIELDS(instance, nodeName)
};

struct Poses {
  engine::Vec3 undoPosition;
  engine::Quat undoRotation;
  engine::Vec3 redoPosition;
  engine::Quat redoRotation;
  STATE_FIELDS(undoPosition, undoRotation, redoPosition, redoRotation)
};

struct Move {
  static constexpr auto kType = UndoActionType::Move;
  int instance;
  Poses poses;
  STATE_FIELDS(instance, poses)
};

struct MoveMulti {
  static constexpr auto kType = UndoActionType::MoveMulti;
  int instance;
  std::vector<Poses> poses;
  STATE_FIELDS(instance, poses)
};

struct MoveScenery {
  static constexpr auto kType = UndoActionType::MoveScenery;
  std::string path;
  Poses poses;
  STATE_FIELDS(path, poses)
};

struct MultiModelMove {
  static constexpr auto kType = UndoActionType::MultiModelMove;
  std::vector<Move> moves;
  STATE_FIELDS(moves)
};

// Moves records between the stacks.
template <UndoActionType kKind>
struct Step {
  static constexpr auto kType = kKind;
  STATE_FIELDS()
};
using Undo = Step<UndoActionType::Undo>;
using Redo = Step<UndoActionType::Redo>;
using UndoAll = Step<UndoActionType::UndoAll>;

using Any = std::variant<Add, Delete, AddPosed, DeletePosed, AddPointCloud, DeletePointCloud, Lock, Unlock, Group,
                         Ungroup, Move, MoveMulti, MoveScenery, MultiModelMove, Undo, Redo, UndoAll>;

// The record that follows. None for an unknown type, of which nothing is read, and for one with a pose that is no
// number. Throws a DataError when the bytes end early.
std::optional<Any> Read(StateReader& reader, int type);
inline std::optional<Any> ReadTyped(StateReader& reader) {
  return Read(reader, reader.ReadByte());
}

}  // namespace brindlow::undo_record
