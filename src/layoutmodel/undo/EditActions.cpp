/*
 * Turns each recorded edit into calls on ILayoutEdits::Instance, which is fetched anew at each
 * step, so a record keeps no pointer to the layout that made it. NetworkUndoAction touches no
 * layout and hands the stored values to a listener. The inverse records inherit the same bodies
 * with Undo and Redo swapped, so here they need only their own publishing, which names the
 * opposite edit.
 */
#include "layoutmodel/undo/EditActions.h"

#include "layoutmodel/ILayoutEdits.h"
#include "layoutmodel/undo/UndoActions.h"
#include "layoutmodel/undo/UndoManager.h"

namespace brindlow {

AddAction::AddAction(int instanceId, engine::Guid modelId, engine::Vec3 position, engine::Quat rotation,
                     bool isComponent, std::vector<engine::Guid> additiveExperiences)
    : instanceId_(instanceId),
      modelId_(modelId),
      pose_{position, rotation},
      isComponent_(isComponent),
      additiveExperiences_(std::move(additiveExperiences)) {}

// Deleting needs only the id and the component flag. The model, pose and experiences are kept for
// Redo and for the listener.
void AddAction::Undo() {
  if (ILayoutEdits* edits = ILayoutEdits::Instance) edits->ComponentDeleted(instanceId_, isComponent_);
}

void AddAction::Redo() {
  // Passes the recorded id along with the model, so that other records that name this id can find
  // the object again.
  if (ILayoutEdits* edits = ILayoutEdits::Instance)
    edits->ComponentAdded(instanceId_, modelId_, isComponent_, pose_.position, pose_.rotation, additiveExperiences_);
}

void AddAction::NetworkUndoAction(IUndoActionListener& listener) const {
  listener.Add(instanceId_, modelId_, pose_.position, pose_.rotation, isComponent_, additiveExperiences_);
}

// Publishes the same fields as an add but through Delete, so the receiver can tell which way the
// edit went.
template <>
void DeleteAction::NetworkUndoAction(IUndoActionListener& listener) const {
  listener.Delete(instanceId_, modelId_, pose_.position, pose_.rotation, isComponent_, additiveExperiences_);
}

AddPosedAction::AddPosedAction(int instanceId, std::string poseableName, engine::Vec3 position, engine::Quat rotation,
                               bool isComponent)
    : instanceId_(instanceId),
      poseableName_(std::move(poseableName)),
      pose_{position, rotation},
      isComponent_(isComponent) {}

void AddPosedAction::Undo() {
  if (ILayoutEdits* edits = ILayoutEdits::Instance) edits->ComponentDeleted(instanceId_, isComponent_);
}

// The component flag isn't passed here, unlike in AddAction::Redo; it matters only for the removal
// and for the listener.
void AddPosedAction::Redo() {
  if (ILayoutEdits* edits = ILayoutEdits::Instance)
    edits->PosedComponentAdded(instanceId_, poseableName_, pose_.position, pose_.rotation);
}

void AddPosedAction::NetworkUndoAction(IUndoActionListener& listener) const {
  listener.AddPosed(instanceId_, poseableName_, pose_.position, pose_.rotation, isComponent_);
}

template <>
void DeletePosedAction::NetworkUndoAction(IUndoActionListener& listener) const {
  listener.DeletePosed(instanceId_, poseableName_, pose_.position, pose_.rotation, isComponent_);
}

void AddPointCloudAction::Undo() {
  if (ILayoutEdits* edits = ILayoutEdits::Instance) edits->PointCloudRemove(instanceId_);
}

void AddPointCloudAction::Redo() {
  if (ILayoutEdits* edits = ILayoutEdits::Instance)
    edits->AddPointCloudUndoHandler(instanceId_, modelId_, readOneInEvery_);
}

// Asks the manager each time instead of storing the answer, so a record already on a stack lapses
// as soon as its id is removed for good.
bool AddPointCloudAction::HasLapsed() const {
  return UndoManager::Instance().IsRemovedForGood(instanceId_);
}

void AddPointCloudAction::NetworkUndoAction(IUndoActionListener& listener) const {
  listener.AddPointCloud(instanceId_, modelId_, readOneInEvery_);
}

// Deleting a scan can't be undone, so nobody makes this record but a peer.
template <>
void DeletePointCloudAction::NetworkUndoAction(IUndoActionListener&) const {}

// UnlockAction runs this body as its Redo, and the one below as its Undo.
void LockAction::Undo() {
  if (ILayoutEdits* edits = ILayoutEdits::Instance) edits->ComponentUnlocked(instanceId_);
}

void LockAction::Redo() {
  if (ILayoutEdits* edits = ILayoutEdits::Instance) edits->ComponentLocked(instanceId_);
}

void LockAction::NetworkUndoAction(IUndoActionListener& listener) const {
  listener.Lock(instanceId_);
}

template <>
void UnlockAction::NetworkUndoAction(IUndoActionListener& listener) const {
  listener.Unlock(instanceId_);
}

void UngroupAction::Undo() {
  if (ILayoutEdits* edits = ILayoutEdits::Instance) edits->UndoUngroup(instanceId_, nodeName_);
}

// Without a layout the answer is false, so redo isn't held up by it; Redo then does nothing.
bool UngroupAction::MustWaitToRedo() const {
  const ILayoutEdits* edits = ILayoutEdits::Instance;
  return edits && edits->IsUngroupNodeLoading(instanceId_, nodeName_);
}

// Doesn't check whether the node is still loading. A caller has to ask MustWaitToRedo first.
void UngroupAction::Redo() {
  if (ILayoutEdits* edits = ILayoutEdits::Instance) edits->RedoUngroup(instanceId_, nodeName_);
}

void UngroupAction::NetworkUndoAction(IUndoActionListener& listener) const {
  listener.Ungroup(instanceId_, nodeName_);
}

}  // namespace brindlow
