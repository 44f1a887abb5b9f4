// This user's adds, deletes and locks, and what their undo records do.
#include "browser/SelectModelViewModel.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/math/Math.h"
#include "experiences/animation/AnimationManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "inspection/hiding/HideShowManager.h"
#include "inspection/pmi/PMIManager.h"
#include "inspection/structure/ProductStructureManager.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layout/editing/LayoutFiles.h"
#include "layout/editing/menu/InteractionMenuLayoutManager.h"
#include "layout/editing/PointerTooltip.h"
#include "layout/editing/ProductionLayoutManager.h"
#include "layout/editing/SelectionBehaviour.h"
#include "layout/editing/ungroup/UngroupManager.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/ComponentManager.h"
#include "layoutmodel/components/ComponentPicker.h"
#include "layoutmodel/components/SceneryAssembly.h"
#include "layoutmodel/components/SceneUpdates.h"
#include "layoutmodel/groups/GroupingManager.h"
#include "layoutmodel/package/PoseText.h"
#include "layoutmodel/swap/OriginalComponentModel.h"
#include "layoutmodel/undo/EditActions.h"
#include "layoutmodel/undo/UndoManager.h"
#include "manipulation/box/ManipulationManager.h"
#include "manipulation/materials/SwapMaterialManager.h"
#include "shell/SessionState.h"
#include "ui/messages/QuestionDialogViewModel.h"
#include "web/ExperienceLoading.h"

namespace brindlow {

using engine::Guid;
using engine::Log;
using engine::Pose;
using engine::SceneObject;
using Type = LayoutComponent::ComponentType;

namespace {

// Applies edits to the layout's models and keeps the undo history and the other users in step with
// them. An instance id, reserved before loading, ties together the model, its stored record, its
// undo action and the messages sent about it. User edits add an undo action through Record,
// whereas the calls made by undo actions apply and publish without recording, or undoing would
// itself grow the history. Both kinds end in RemoveComponent, SetLocked or a load by the layout
// manager, which neither record nor publish here. Listener() can be null, and then an edit is
// simply not published.
template <class Action, class... Values>
void Record(const Values&... values) {
  UndoManager::Instance().Record(std::make_shared<Action>(values...));
}

PickedComponent UnderPointer() {
  return ComponentPicker::UnderRay(GazeManager::Instance->PointerRay());
}

// A component brings its animations and PMI along, unless an experience was chosen with it.
std::vector<Guid> TakeAdditiveExperiences(const CADFile& file, const Experience* chosen) {
  std::vector<Guid> ids;
  // With a chosen experience the list stays empty: the choice goes into the static ExperienceData
  // instead, as a copy, so later changes to the caller's object don't reach it.
  if (chosen) {
    ExperienceData::ModelId = file.Id;
    ExperienceData::Experience = std::make_shared<Experience>(*chosen);
    Log::Error("Experience not recognised for Layouts: {}", chosen->Type.empty() ? chosen->Name : chosen->Type);
    return ids;
  }
  // A file with an Animation, a PMI and one experience of another type yields two ids.
  for (const std::shared_ptr<Experience>& experience : file.Experiences)
    if (experience->Type == "Animation" || experience->Type == "PMI") ids.push_back(experience->Id);
  return ids;
}

void PublishAdd(ILayoutActionListener& listener, const LayoutComponent& record) {
  const int id = record.InstanceID;
  // True for movable and locked records alike; the lock itself is a separate message.
  const bool isComponent = record.Type != Type::Scenery;
  // The special kinds are tested before the plain case, since each needs its own message: a figure
  // is sent by name, a cloud with its reading density, a slice with its base model. A new record
  // kind needs its branch above the last one, or it goes out as an ordinary component.
  if (dynamic_cast<const LayoutComponentPoseable*>(&record))
    listener.PosedComponentAdd(id, record.Name);
  else if (const auto* cloud = dynamic_cast<const LayoutComponentPointCloud*>(&record))
    listener.PointCloudAdd(id, record.GUID, cloud->ReadOneInEveryX);
  else if (const auto* slice = dynamic_cast<const LayoutComponentSliceFile*>(&record))
    listener.SliceComponentAdd(id, record.GUID, slice->BaseModelGUID, isComponent);
  else
    listener.ComponentAdd(id, record.GUID, isComponent, record.AdditiveExperiences);
}

// The record of the model as it was deleted. A user who joined a session afterwards has none, and gets a new one, whose
// name comes with its file.
template <class Kind>
std::shared_ptr<LayoutComponent> RecordToRestore(const BaseComponentManager& registry, int instanceId) {
  // A clone, because the callers go on to change the GUID, type or pose, and the registry's
  // removed record must stay as it was. Its class is that of the removed record, whatever Kind is.
  if (const auto removed = registry.GetRemovedLayoutData(instanceId)) return removed->Clone();
  const auto record = std::make_shared<Kind>();
  record->InstanceID = instanceId;
  // Starts out as movable; ComponentAdded turns it into scenery and AddPointCloudUndoHandler into
  // a locked record where needed.
  record->Station = ComponentManager::DEFAULT_STATION;
  record->Type = Type::Movable;
  return record;
}

void DropBoxAround(const ComponentInstance* component) {
  // Null is accepted, so callers can pass the result of a lookup directly, also for a scenery or
  // for a component that isn't placed.
  if (component) ManipulationManager::Instance->IfManipulatingDisableManipulation(component);
}

}  // namespace

// Adding ----------------------------------------------------------------------------------------------

void LayoutBehaviour::LoadSelectedComponent(std::shared_ptr<CADFile> file, std::shared_ptr<Experience> experience,
                                            bool enableGrab, OnComplete onCompleteAction) {
  // The last value leaves it to AddModel to decide from the file and the browser's setting whether
  // this becomes a scenery.
  LoadComponent({std::move(file), std::move(experience), enableGrab, std::move(onCompleteAction), false});
}

void LayoutBehaviour::LoadCopiedComponent(std::shared_ptr<CADFile> file, std::shared_ptr<Experience> experience,
                                          bool enableGrab, OnComplete onCompleteAction) {
  LoadComponent({std::move(file), std::move(experience), enableGrab, std::move(onCompleteAction), true});
}

// The common way in for new models. A refused choice is answered with null, a linked project is
// handed to the layout manager, and the rest becomes a figure or a model with an instance id of
// its own.
void LayoutBehaviour::LoadComponent(Choice choice) {
  // Before the layout is loaded, stored components may not have their ids yet. During the last save gestures are off,
  // but panels still respond.
  if (!layoutManager_->HasLayoutLoaded() || layoutManager_->IsSavingToLeave()) {
    if (choice.onComplete) choice.onComplete(nullptr);
    return;
  }
  // Such a project is opened as a whole: it takes no instance id here, gets no undo action and
  // doesn't switch on grab mode.
  if (!choice.file->CintooId.empty()) {
    layoutManager_->LoadCintooProject(*choice.file);
    if (Listener()) Listener()->OpenCintooProject(choice.file->CintooId);
    return;
  }
  if (choice.file->IsPosedModel)
    AddFigure(choice);
  else
    AddModel(choice);
  // Set without waiting for the model, whose loading may end later in the callback.
  if (choice.enableGrab) layoutMenuManager_->SetGrabModeToggle(true);
}

void LayoutBehaviour::AddFigure(const Choice& choice) {
  // Reserved before publishing, so that this user's figure and those of the others carry the same
  // id and later messages find them.
  const int id = registry_->ReserveInstanceId();
  const std::string& name = choice.file->Name;
  if (Listener()) Listener()->PosedComponentAdd(id, name);
  // The callback captures by reference, id and name included, so it has to run before this method
  // returns. AddModel copies its values instead.
  layoutManager_->LoadPosedModel(choice.file, id, true, [&](SceneObject* figure) {
    if (choice.onComplete) choice.onComplete(figure);
    if (!figure) return;
    // The pose is read after onComplete has run, so a move made there is part of what redo brings
    // back.
    Record<AddPosedAction>(id, name, figure->LocalPosition(), figure->LocalRotation(), true);
    LayoutState::Instance().ComponentPlaced(id);
    RefreshBrowser();
  });
}

void LayoutBehaviour::AddModel(const Choice& choice) {
  const int id = registry_->ReserveInstanceId();
  const Guid modelId = choice.file->Id;
  const std::vector<Guid> additive = TakeAdditiveExperiences(*choice.file, choice.experience.get());
  // Scenery results only when all three tests fail: a scenery file, not loaded as a copy, with the
  // browser not set to load sceneries as components. Copying that same file gives a component.
  const bool isComponent = choice.loadAsComponent || !LayoutFiles::IsScenery(choice.file) ||
                           layoutMenuManager_->ComponentVM()->LoadSceneryAsComponent();
  // Captures copies, since the model may be placed after this method has returned and `choice` is
  // gone.
  const auto onPlaced = [=, this, onComplete = choice.onComplete](SceneObject* model) {
    if (onComplete) onComplete(model);
    // A failed load leaves no undo action, so undo never meets an id for which this user had no
    // model.
    if (!model) return;
    const Pose pose{model->LocalPosition(), model->LocalRotation()};
    Record<AddAction>(id, modelId, pose.position, pose.rotation, isComponent, additive);
    RefreshBrowser();
    SceneUpdates::RenderMinimap();
  };
  layoutManager_->LoadModel({.file = choice.file,
                             .instanceId = id,
                             .isComponent = isComponent,
                             .isOwner = true,
                             .onCompleted = onPlaced,
                             .additiveExperiences = additive});

  Log::Info("In LoadComponent, sending ComponentAdd call with InstanceID = {}, ModelID = {}", id, modelId.ToText());
  // Published without waiting for onPlaced. A slice also needs the id of its base model, which the
  // plain message has no room for.
  if (Listener() && choice.file->BaseModelCADFile)
    Listener()->SliceComponentAdd(id, modelId, choice.file->BaseModelCADFile->Id, isComponent);
  else if (Listener())
    Listener()->ComponentAdd(id, modelId, isComponent, additive);
}

void LayoutBehaviour::RefreshBrowser() {
  // The flag passed on is false in the Scenery view and true in the other views.
  if (SelectModelViewModel* browser = layoutMenuManager_->ComponentVM())
    browser->RefreshView(browser->CurrentDataViewMode() != EDataViewMode::Scenery);
}

// Deleting --------------------------------------------------------------------------------------------

void LayoutBehaviour::DeleteComponent() {
  const PickedComponent picked = UnderPointer();
  if (picked.IsComponent()) {
    // A component without a file counts as not posed. The last argument, false, means that a
    // locked component under the pointer is left alone.
    const std::shared_ptr<CADFile>& file = picked.Original->CADFile();
    return DeleteComponentByInstance(picked.Original, file && file->IsPosedModel, false);
  }
  if (!picked.Scenery || picked.Scenery->InstanceId() == 0) return;  // the base model stays
  // By the time the question is answered the scenery may have been removed or the role lost, so
  // both are tested again.
  const auto remove = [this, scenery = engine::Ref(picked.Scenery)] {
    if (scenery && isActive_) RemoveFocusedScenery(*scenery);
  };
  layoutMenuManager_->InteractionMenuQuestionDlg()->Show(
      fmt::format("<b>{}</b>\nAre you sure that you want to remove the scenery assembly?", picked.Scenery->ModelName),
      QuestionDialogViewModel::Buttons::YesNo, remove);
}

void LayoutBehaviour::DeleteComponentByInstance(ComponentInstance* instance, bool posedModel, bool pointCloud) {
  const LayoutComponent* record = instance ? instance->LinkedLayoutData() : nullptr;
  if (!record) return;
  const int id = instance->InstanceId();
  // A locked record ends here unless the caller asked for a point cloud. A cloud is published with
  // its own message and removed without an undo action from this method.
  if (record->Type != Type::Movable) {
    if (!pointCloud) return;
    if (Listener()) Listener()->PointCloudRemove(id);
    return RemoveComponent(id, true);
  }

  if (Listener()) Listener()->ComponentRemove(id, true);
  // Ended before the pose is read, so that undo doesn't restore a place the component was merely
  // passing through.
  instance->EndTransformAnimation();
  const auto [position, rotation] = instance->Place();
  if (posedModel)
    Record<DeletePosedAction>(id, instance->CADFile()->Name, position, rotation, true);
  else
    Record<DeleteAction>(id, instance->ModelId(), position, rotation, true, record->AdditiveExperiences);
  // Comes last, since it destroys the object that instance and record are read from above.
  RemoveComponent(id, true);
}

void LayoutBehaviour::RemoveFocusedScenery(SceneryAssembly& scenery) {
  const int id = scenery.InstanceId();
  // Read before RemoveComponent destroys the object. ComponentAdded ignores this pose for a
  // scenery and relies on the stored record.
  const Pose pose{scenery.Owner().LocalPosition(), scenery.Owner().LocalRotation()};
  if (Listener()) Listener()->ComponentRemove(id, false);
  Record<DeleteAction>(id, scenery.CadFile->Id, pose.position, pose.rotation, false, std::vector<Guid>());
  RemoveComponent(id, false);
}

void LayoutBehaviour::DeletePointCloud(int instanceId) {
  // A placed cloud is published as removed. For an id without a component nothing is sent, and
  // RemoveComponent goes on to cancel the load.
  if (ComponentInstance* cloud = FindComponent(instanceId))
    DeleteComponentByInstance(cloud, false, true);
  else
    RemoveComponent(instanceId, true);  // it may still be loading
}

// Locking ---------------------------------------------------------------------------------------------

void LayoutBehaviour::UserLockComponent() {
  const PickedComponent picked = UnderPointer();
  const LayoutComponent* record = picked.IsComponent() ? picked.Original->LinkedLayoutData() : nullptr;
  if (!record) return;
  const int id = picked.Original->InstanceId();
  if (record->Type == Type::Locked) {
    // The type was read before this call, which changes it. Scenery records match neither branch
    // and stay untouched.
    ComponentUnlocked(id);
    Record<UnlockAction>(id);
    // The box goes on the instance that was hit, while id, record and file come from its original.
    // It is redrawn at once because the pointer is still on it.
    picked.Instance->ShowBoundingBox(selectionBehaviour_->CurrentHighlightMaterial());
    PointerTooltip::Show(picked.Original->CADFile()->Name);
  } else if (record->Type == Type::Movable) {
    ComponentLocked(id);
    Record<LockAction>(id);
    picked.Instance->ShowBoundingBox(boxLockedMaterial_);
    PointerTooltip::ShowWithType(*picked.Original, *record);
  }
}

// Used both by UserLockComponent, which adds the undo action itself, and for undo and redo, which
// must not add one.
void LayoutBehaviour::ComponentLocked(int instanceId) {
  if (Listener()) Listener()->ComponentLock(instanceId);
  LockComponent(instanceId);
}

void LayoutBehaviour::ComponentUnlocked(int instanceId) {
  if (Listener()) Listener()->ComponentUnlock(instanceId);
  UnlockComponent(instanceId);
}

void LayoutBehaviour::ComponentGroupUnlock(int groupID) {
  // Members are unlocked and published one by one, under the ids of their originals. No undo
  // action is added here.
  for (ComponentInstance* member : GroupingManager::Instance->GetGroupedComponentCollection(groupID))
    ComponentUnlocked(member->Original().InstanceId());
}

// Undoing and redoing ---------------------------------------------------------------------------------

void LayoutBehaviour::ComponentAdded(int instanceId, Guid modelId, bool isComponent, engine::Vec3 position,
                                     engine::Quat rotation, const std::vector<Guid>& additiveExperiences) {
  const auto record = RecordToRestore<LayoutComponent>(*registry_, instanceId);
  record->GUID = modelId;
  // A record kept from the removal has precedence; the caller's list fills in only where it has
  // none, as with a newly made record.
  if (record->AdditiveExperiences.empty()) record->AdditiveExperiences = additiveExperiences;
  // Set before RestoreComponent, which passes the record on to PublishAdd, where the type decides
  // whether others add a scenery or a component.
  if (!isComponent) record->Type = Type::Scenery;
  RestoreComponent(record, isComponent ? std::optional(Pose{position, rotation}) : std::nullopt);
}

void LayoutBehaviour::PosedComponentAdded(int instanceId, const std::string& poseableName, engine::Vec3 position,
                                          engine::Quat rotation) {
  const auto record = RecordToRestore<LayoutComponentPoseable>(*registry_, instanceId);
  record->Name = poseableName;
  RestoreComponent(record, Pose{position, rotation});
}

void LayoutBehaviour::AddPointCloudUndoHandler(int instanceId, Guid id, uint32_t readOneInEvery) {
  const auto record = RecordToRestore<LayoutComponentPointCloud>(*registry_, instanceId);
  record->GUID = id;
  // This also makes RestoreComponent send a lock message after the add.
  record->Type = Type::Locked;
  // The cast is needed because the restored record is returned as its base class. One that isn't a
  // point cloud record keeps no density.
  if (auto* cloud = dynamic_cast<LayoutComponentPointCloud*>(record.get())) cloud->ReadOneInEveryX = readOneInEvery;
  RestoreComponent(record);
}

void LayoutBehaviour::RestoreComponent(std::shared_ptr<LayoutComponent> record, std::optional<Pose> pose) {
  const int id = record->InstanceID;
  // An id already in the layout is left alone, so a repeated undo or redo neither loads a second
  // model nor publishes again.
  if (registry_->HasInstance(id)) return;
  // Others who joined after the removal know its group from the undo records only.
  const int group = UndoManager::Instance().RecordedGroup(id).value_or(registry_->GetRemovedGroup(id));
  // Written before loading starts, as the layout manager is handed this record to place the model
  // by.
  if (pose) {
    record->Position = PoseText::FromPosition(pose->position);
    record->Orientation = PoseText::FromRotation(pose->rotation);
  }
  layoutManager_->LoadStoredComponent(record, [=, this](SceneObject* model) {
    // Fills in the name of a record made anew by RecordToRestore, which had none until the file
    // was loaded.
    if (model && record->Name.empty()) record->Name = model->Name();
    ComponentInstance* component = model ? model->Get<ComponentInstance>() : nullptr;
    if (component && pose) component->SetLocalPose(*pose);  // the record's texts round the rotation
    if (component) component->UpdateTransform();
    // A negative group means none. The group is joined only here, once there is a component to put
    // into it.
    if (component && group >= 0) GroupingManager::Instance->GroupingComponent(id, group);
    ShowLockState(id);
    RefreshBrowser();
  });

  if (!Listener()) return;
  // The add goes first because the messages after it refer to the id. A locked component with a
  // pose and group 3 sends four in this order: add, transform, lock, group.
  PublishAdd(*Listener(), *record);
  if (pose) Listener()->ComponentTransform(id, pose->position, engine::ToAngles(pose->rotation));
  if (record->Type == Type::Locked) Listener()->ComponentLock(id);
  if (group >= 0) Listener()->GroupComponent(id, group, GroupingManager::Instance->GroupColour(group));
}

void LayoutBehaviour::ComponentDeleted(int instanceId, bool isComponent) {
  if (Listener()) Listener()->ComponentRemove(instanceId, isComponent);
  RemoveComponent(instanceId, isComponent);
  // The model's object has been given up for destruction, so its transform is replaced with null
  // for this id.
  UndoManager::Instance().SetTransform(instanceId, nullptr);
}

void LayoutBehaviour::UndoUngroup(int instanceId, const std::string& nodeName) {
  if (Listener()) Listener()->UngroupComponentUndo(instanceId, nodeName);
  // Carried out by the same handler that serves actions arriving in a session, so ungrouping
  // follows one path whoever started it.
  remote_->UngroupComponentUndo(instanceId, nodeName);
}

void LayoutBehaviour::RedoUngroup(int instanceId, const std::string& nodeName) {
  if (Listener()) Listener()->UngroupComponent(instanceId, nodeName);
  remote_->UngroupComponent(instanceId, nodeName);
}

// Only applied ----------------------------------------------------------------------------------------

void LayoutBehaviour::RemoveComponent(int instanceId, bool isComponent) {
  // Done ahead of the branches, so it also covers an id whose model was never placed.
  remote_->Forget(instanceId);
  const LayoutModelInstance* model = FindComponent(instanceId);
  // The caller's flag picks the lookup. For a scenery the registry is asked first whether it has
  // the id, and an unknown one goes to the branch without a model.
  if (!isComponent)
    model = registry_->HasSceneryInstance(instanceId) ? registry_->GetSceneryForInstance(instanceId) : nullptr;

  if (model) {
    SceneObject& object = model->Owner();
    // These steps need the object and its parts intact, so they all run before it leaves the
    // registry and is destroyed.
    if (const auto* scenery = object.Get<SceneryAssembly>(); scenery && UngroupManager::Instance)
      UngroupManager::Instance->KeepDetailsOf(*scenery);
    DropBoxAround(object.Get<ComponentInstance>());
    if (auto* swapped = object.Get<OriginalComponentModel>()) swapped->DestroyAlterativeComponents();
    SceneUpdates::MeshesRemoved(object);
    if (SessionState::Instance().IsInSession()) HideShowManager::Instance->RemoveFromInstances(object);
    SwapMaterialManager::Instance->RemoveModelReferences(object);
    SwapMaterialManager::Instance->RemoveMaterialChanges(instanceId);
    if (ProductStructureManager::Instance) ProductStructureManager::Instance->NetworkRemoveOutlineChanges(instanceId);
    if (AnimationManager::Instance) AnimationManager::Instance->RemoveTrackedAnimationExperience(instanceId);
    if (PMIManager::Instance) PMIManager::Instance->RemoveTrackedPMIExperience(instanceId);
    registry_->Remove(instanceId, object);
    // Switched off first, so the model disappears at once even if its destruction takes effect
    // later.
    object.SetActive(false);
    Owner().World().Destroy(&object);
    RefreshBrowser();
  } else {
    // An id without a model can be a load under way or a stored record that was never placed, so
    // both are dropped.
    layoutManager_->CancelLoad(instanceId);
    registry_->DropUnplacedComponent(instanceId);
  }
  SceneUpdates::RenderMinimap();
}

// Also applies to records whose model can't be loaded, so that undo and redo stay consistent.
void LayoutBehaviour::SetLocked(int instanceId, bool isLocked) {
  using enum LayoutComponent::ComponentType;
  auto record = registry_->GetLayoutDataById(instanceId);
  const auto unplaced = registry_->UnplacedComponents().find(instanceId);
  // An unplaced record takes precedence over the one found by id.
  if (unplaced != registry_->UnplacedComponents().end()) record = unplaced->second;
  // An unknown id or a scenery ends here, without any change or event.
  if (!record || record->Type == Scenery) return;
  record->Type = isLocked ? Locked : Movable;
  // A locked component must not stay in the manipulation box, where it could still be moved. For
  // an unplaced record the lookup may give null, which is accepted.
  if (isLocked) DropBoxAround(FindComponent(instanceId));
  ShowLockState(instanceId);
  // The events come after the type is stored, so a listener that looks up the record finds the new
  // state.
  LayoutState::Instance().LockChanged(instanceId, isLocked);
  OnComponentLockedStateChanged(instanceId, isLocked);
}

bool LayoutBehaviour::IsUngroupNodeLoading(int instanceId, const std::string& nodeName) const {
  const ComponentInstance* model = FindComponent(instanceId);
  // A node that already exists counts as loaded, whatever else is still going on.
  if (model && UngroupManager::GetChildUngroupNodeByName(*model, nodeName)) return false;
  // Not tied to this node: while it is missing, a lookup, load or ungrouping anywhere in the
  // layout gives true, because the node may still come out of it.
  return remote_->IsLookingUpModels() || layoutManager_->IsLoading() || UngroupManager::Instance->IsProcessing();
}

bool LayoutBehaviour::IsLoadingDetail() const {
  return UngroupManager::Instance && UngroupManager::Instance->IsLoadingDetail();
}

bool LayoutBehaviour::UnprocessedRequests() const {
  // Without a listener the answer is false, even if remote_ still holds actions.
  return Listener() && (IsProcessingActions() || Listener()->ProcessingState());
}

}  // namespace brindlow
