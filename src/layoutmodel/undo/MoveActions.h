// The undo records of moves. Poses are local to the object's parent. A record whose object is gone does nothing.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/SceneObject.h"
#include "layoutmodel/undo/IUndoAction.h"
#include "layoutmodel/undo/UndoActions.h"

namespace brindlow {

// Its redo pose is set when the move ends, or else taken at its first undo.
class BaseMoveAction : public IUndoAction {
 public:
  void Undo() final;
  void Redo() final;
  void SetRedoPosition();  // from where the objects are now
  bool Moves(const engine::SceneObject& object) const;
  void NetworkUndoAction(IUndoActionListener& listener) const final;
  void NotePlaces(Places& places, bool isUndone) const final;
  bool NetworkUndoActionBlocked() const;                      // while the undo manager ignores moves
  virtual std::shared_ptr<BaseMoveAction> Clone() const = 0;  // without the redo pose
  virtual std::string_view TypeName() const = 0;

 protected:
  // The subclasses define how to find the object of each pose, and how to publish the record.
  struct Move {
    engine::Pose undo, redo;
  };
  virtual engine::SceneObject* Target(size_t move) const = 0;
  virtual std::optional<int> TargetId(size_t) const { return {}; }  // none if it is found otherwise
  virtual void Publish(IUndoActionListener& listener) const = 0;
  virtual bool RefreshesNavigation() const { return true; }
  MovePoses Poses() const;

  template <class Action>
  static std::shared_ptr<BaseMoveAction> CloneOf(const Action& action) {
    std::shared_ptr<BaseMoveAction> clone = std::make_shared<Action>(action);
    clone->redoEstablished_ = false;
    return clone;
  }

  std::vector<Move> moves_;
  bool redoEstablished_ = false;

 private:
  void Apply(engine::Pose Move::*which) const;
};

// A move of one object.
class SingleMoveAction : public BaseMoveAction {
 public:
  using BaseMoveAction::SetRedoPosition;
  void SetRedoPosition(engine::Vec3 position, engine::Quat rotation);

 protected:
  SingleMoveAction(engine::Vec3 undoPosition, engine::Quat undoRotation);
};

class MoveAction : public SingleMoveAction {
 public:
  MoveAction(int instanceId, engine::Vec3 undoPosition, engine::Quat undoRotation);
  MoveAction(int instanceId, engine::Vec3 undoPosition, engine::Quat undoRotation, engine::Vec3 redoPosition,
             engine::Quat redoRotation);
  std::shared_ptr<BaseMoveAction> Clone() const override { return CloneOf(*this); }
  std::string_view TypeName() const override { return "MoveAction"; }

 private:
  engine::SceneObject* Target(size_t move) const override;
  std::optional<int> TargetId(size_t) const override { return instanceId_; }
  void Publish(IUndoActionListener& listener) const override;

  int instanceId_;
};

// Of a split-off part, found by its full path.
class MoveSceneryAction : public SingleMoveAction {
 public:
  MoveSceneryAction(std::string fullPath, engine::Vec3 undoPosition, engine::Quat undoRotation);
  MoveSceneryAction(std::string fullPath, engine::Vec3 undoPosition, engine::Quat undoRotation,
                    engine::Vec3 redoPosition, engine::Quat redoRotation);
  std::shared_ptr<BaseMoveAction> Clone() const override { return CloneOf(*this); }
  std::string_view TypeName() const override { return "MoveSceneryAction"; }

 private:
  engine::SceneObject* Target(size_t move) const override;
  std::optional<int> TargetId(size_t move) const override;
  void Publish(IUndoActionListener& listener) const override;
  bool RefreshesNavigation() const override { return false; }

  std::string fullPath_;
};

// A pose for each object of one instance id. An id has one object, so only the first pose finds one.
class MoveMultiAction : public BaseMoveAction {
 public:
  MoveMultiAction(int instanceId, const std::vector<engine::Vec3>& positions,
                  const std::vector<engine::Quat>& rotations);
  MoveMultiAction(int instanceId, const MovePoses& poses);
  using BaseMoveAction::SetRedoPosition;
  void SetRedoPosition(const std::vector<engine::Vec3>& positions, const std::vector<engine::Quat>& rotations);
  std::shared_ptr<BaseMoveAction> Clone() const override { return CloneOf(*this); }
  std::string_view TypeName() const override { return "MoveMultiAction"; }

 private:
  engine::SceneObject* Target(size_t move) const override;
  std::optional<int> TargetId(size_t move) const override {
    return move == 0 ? std::optional(instanceId_) : std::nullopt;
  }
  void Publish(IUndoActionListener& listener) const override;
  bool RefreshesNavigation() const override { return false; }

  int instanceId_;
};

struct UndoRedoModelStruct {
  int instanceID = -1;
  engine::Pose undo, redo;
};

// Of several components at once. MoveRecorder makes these.
class MultiModelMoveAction : public BaseMoveAction {
 public:
  MultiModelMoveAction(const std::vector<UndoRedoModelStruct>& models, bool redoIncluded);
  using BaseMoveAction::SetRedoPosition;
  void SetRedoPosition(const std::vector<UndoRedoModelStruct>& models);  // in the same order
  std::shared_ptr<BaseMoveAction> Clone() const override { return CloneOf(*this); }
  std::string_view TypeName() const override { return "MultiModelMoveAction"; }

 private:
  engine::SceneObject* Target(size_t move) const override;
  std::optional<int> TargetId(size_t move) const override { return instanceIds_[move]; }
  void Publish(IUndoActionListener& listener) const override;

  std::vector<int> instanceIds_;
};

}  // namespace brindlow
