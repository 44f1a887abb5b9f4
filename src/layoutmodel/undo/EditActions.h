// The undo records of adding, deleting, locking and ungrouping. They act through ILayoutEdits, and do nothing
// outside a layout.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/data/Guid.h"
#include "engine/math/Types.h"
#include "layoutmodel/undo/IUndoAction.h"

namespace brindlow {

class AddAction : public IUndoAction {
 public:
  AddAction(int instanceId, engine::Guid modelId, engine::Vec3 position, engine::Quat rotation, bool isComponent,
            std::vector<engine::Guid> additiveExperiences);
  void Undo() override;
  void Redo() override;
  void NetworkUndoAction(IUndoActionListener& listener) const override;
  // A scenery's container has the pose, and its top part the id.
  void NotePlaces(Places& places, bool) const override {
    // The flag is ignored because the record has a single pose, whichever way it is run.
    // Assignment replaces an earlier entry for the same id, so the last record noted decides.
    if (isComponent_) places[instanceId_] = pose_;
  }

 protected:
  // Protected, because the specialised NetworkUndoAction of the inverse record reads these fields.
  int instanceId_;
  engine::Guid modelId_;
  engine::Pose pose_;
  bool isComponent_;
  std::vector<engine::Guid> additiveExperiences_;
};

class AddPosedAction : public IUndoAction {
 public:
  AddPosedAction(int instanceId, std::string poseableName, engine::Vec3 position, engine::Quat rotation,
                 bool isComponent);
  void Undo() override;
  void Redo() override;
  void NetworkUndoAction(IUndoActionListener& listener) const override;
  // Notes the pose whatever isComponent_ says, unlike AddAction.
  void NotePlaces(Places& places, bool) const override { places[instanceId_] = pose_; }

 protected:
  int instanceId_;
  std::string poseableName_;
  engine::Pose pose_;
  bool isComponent_;
};

class AddPointCloudAction : public IUndoAction {
 public:
  AddPointCloudAction(int instanceId, engine::Guid modelId, uint32_t readOneInEvery)
      : instanceId_(instanceId), modelId_(modelId), readOneInEvery_(readOneInEvery) {}
  void Undo() override;
  void Redo() override;
  // DeletePointCloudAction inherits this unchanged, so both directions lapse by the same test.
  bool HasLapsed() const override;
  void NetworkUndoAction(IUndoActionListener& listener) const override;

 protected:
  int instanceId_;
  engine::Guid modelId_;
  // Redo and the listener both get this same value.
  uint32_t readOneInEvery_;
};

class LockAction : public IUndoAction {
 public:
  explicit LockAction(int instanceId) : instanceId_(instanceId) {}
  void Undo() override;
  void Redo() override;
  void NetworkUndoAction(IUndoActionListener& listener) const override;

 protected:
  int instanceId_;
};

class UngroupAction : public IUndoAction {
 public:
  UngroupAction(int instanceId, std::string nodeName) : instanceId_(instanceId), nodeName_(std::move(nodeName)) {}
  void Undo() override;
  void Redo() override;
  void NetworkUndoAction(IUndoActionListener& listener) const override;
  // The only record here that can ask for a wait; the others keep the default of false.
  bool MustWaitToRedo() const override;

 private:
  // Private, unlike the fields of the records above, since ungrouping has no InverseAction that
  // would read them.
  int instanceId_;
  std::string nodeName_;
};

// The record of the opposite edit, made from the same values.
template <class Action>
class InverseAction : public Action {
 public:
  using Action::Action;
  // The qualified name calls the base body directly. A plain Redo() would be dispatched to the
  // override below, which runs the wrong way. For a DeleteAction, Undo runs AddAction::Redo and so
  // calls ComponentAdded, and Redo runs AddAction::Undo and so calls ComponentDeleted.
  void Undo() override { Action::Redo(); }
  void Redo() override { Action::Undo(); }
  // Has no general body, since each inverse calls a different listener method. An alias for a
  // further action needs its own specialisation, or it won't link once it is used.
  void NetworkUndoAction(IUndoActionListener& listener) const override;
};

using DeleteAction = InverseAction<AddAction>;
using DeletePosedAction = InverseAction<AddPosedAction>;
using DeletePointCloudAction = InverseAction<AddPointCloudAction>;
using UnlockAction = InverseAction<LockAction>;

// The specialisations are declared here so that other files that include this header know of them
// before they use an alias. Their bodies are in the .cpp file.
template <>
void DeleteAction::NetworkUndoAction(IUndoActionListener& listener) const;
template <>
void DeletePosedAction::NetworkUndoAction(IUndoActionListener& listener) const;
template <>
void DeletePointCloudAction::NetworkUndoAction(IUndoActionListener& listener) const;
template <>
void UnlockAction::NetworkUndoAction(IUndoActionListener& listener) const;

}  // namespace brindlow
