/*
 * Applies the edits that other users of a session publish to the layout that is open here.
 * Additions first look up their file asynchronously, tracked in lookups_, and then go to the
 * layout manager. Edits to a component that is not here yet wait in actions_ under a key of
 * instance and kind. Meanwhile unplaced_ and moved_ note what this user has to settle if the
 * presenter's role passes to them, which CatchUpAsPresenter then does. Initialise has to come
 * first, because the other methods use its pointers unchecked.
 */
#include "layout/editing/RemoteActions.h"

#include "engine/core/Log.h"
#include "engine/math/Math.h"
#include "inspection/measuring/MeasurementBehaviour.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layout/editing/LayoutFiles.h"
#include "layout/editing/MissingModelPlaceholder.h"
#include "layout/editing/poses/PoseController.h"
#include "layout/editing/ProductionLayoutManager.h"
#include "layout/editing/SceneryParts.h"
#include "layout/editing/tools/DrawMeshLineManager.h"
#include "layout/editing/ungroup/UngroupManager.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/groups/GroupingManager.h"
#include "layoutmodel/library/LibraryManager.h"
#include "layoutmodel/library/PoseableModelManager.h"
#include "layoutmodel/package/PoseText.h"
#include "layoutmodel/undo/EditActions.h"
#include "layoutmodel/undo/UndoManager.h"
#include "model/tree/MeshNodeViewModel.h"
#include "scenes/pointclouds/PointCloudManager.h"
#include "shell/ISessionControl.h"
#include "shell/SessionState.h"

namespace brindlow {

using engine::Guid;
using engine::Log;
using engine::SceneObject;
using engine::Vec3;

namespace {

// The kinds that are passed to WhenLoaded. Forget cancels one key for each, so a kind that waits
// but is absent here would outlive its component.
constexpr InteractionMode kKindsOfEdit[] = {InteractionMode::ComponentGrab, InteractionMode::ComponentLock,
                                            InteractionMode::PoseChange, InteractionMode::ComponentGrouping};

// The space keeps keys apart: instance 1 with kind 23 gives "1 23", and instance 12 with kind 3
// gives "12 3".
std::string KeyOf(int instance, InteractionMode kind) {
  return fmt::format("{} {}", instance, static_cast<int>(kind));
}

// The others have the model: their edits must find it here too, and a save by this user must keep it.
void StandInFor(const ModelLoadQueue::LoadData& model, ProductionLayoutManager& layout, ComponentManager& registry) {
  // A model that was not sent as a component still gets a component's placeholder unless its file
  // is scenery.
  const bool isScenery = !model.isComponent && LayoutFiles::IsScenery(model.file);
  layout.LoadMissingModel(model.file, model.instanceId, !isScenery, false);
  if (const auto record = registry.GetLayoutDataById(model.instanceId)) {
    // This replaces the whole record, so the additive experiences have to be set after it or they
    // would be lost.
    if (model.savedLayoutComponent) *record = *model.savedLayoutComponent;
    record->AdditiveExperiences = model.additiveExperiences;
  }
  // Also reaches the handler that Initialise adds, so a placeholder counts as an arrival just as a
  // loaded model does.
  LayoutState::Instance().ComponentPlaced(model.instanceId);
}

}  // namespace

void RemoteActions::Initialise(LayoutBehaviour& layout, ComponentManager& registry, ProductionLayoutManager& manager) {
  layout_ = &layout;
  registry_ = &registry;
  layoutManager_ = &manager;
  actions_.SetCondition([] { return ApplicationManager::Instance().IsEverythingLoaded(); });
  LayoutState::Instance().ComponentPlaced.Add(this, [this](int) { CatchUpAsPresenter(); });
  // The handler gets failures of other loads too. Only those that AddRemoteModel has entered in
  // downloads_ get a placeholder, and a cancelled one gets none.
  manager.ModelFailed.Add(this, [this](const ModelLoadQueue::LoadData& model, const std::string& reason) {
    if (downloads_.contains(model.instanceId) && reason != ModelLoadQueue::kCancelled)
      StandInFor(model, *layoutManager_, *registry_);
  });
}

void RemoteActions::SetActiveState(bool isActive) {
  layout_->SetActiveState(isActive);
}

void RemoteActions::HandleActionTableMode(bool isOn) {
  layout_->SetTableView(isOn);
}

void RemoteActions::ComponentRemove(int instance, bool isComponent) {
  layout_->RemoveComponent(instance, isComponent);
  if (isComponent) UndoManager::Instance().RemovedForGood(instance);  // if it is a scan: others can be restored
}

void RemoteActions::PointCloudRemove(int instanceId) {
  layout_->DeletePointCloud(instanceId);
}

// Drops what is still pending for an instance, so that an id that is used again does not inherit
// edits, a takeover or a move from its predecessor.
void RemoteActions::Forget(int instance) {
  for (const InteractionMode kind : kKindsOfEdit) actions_.Cancel(KeyOf(instance, kind));
  unplaced_.erase(instance);
  moved_.erase(instance);
  // Without its entry, a lookup that is still running finds on resuming that it is no longer
  // wanted and stops. The loading state depends on the entries, so it is worked out again.
  if (lookups_.erase(instance) > 0) FollowLookups();
}

// Adding ----------------------------------------------------------------------------------------------

// A model loads from the moment in which the presenter's request comes: other edits may name its parts.
void RemoteActions::FollowLookups() const {
  // The manager does not know of a model whose file is still being looked up, so both sources
  // count. Whoever changes lookups_ has to see that this is called afterwards.
  LayoutState::Instance().SetIsLoading(IsLookingUpModels() || layoutManager_->IsLoading());
}

engine::Task<bool> RemoteActions::ComponentAdd(int instance, Guid modelId, bool isComponent,
                                               std::vector<Guid> additiveExperiences) {
  return AddRemoteModel(instance, modelId, std::nullopt, isComponent, std::move(additiveExperiences));
}

// The base model is what gets looked up. The output is then derived from it and gives the
// component its file id.
engine::Task<> RemoteActions::SliceComponentAdd(int instanceId, Guid outputId, Guid baseModelId, bool isComponent) {
  co_await AddRemoteModel(instanceId, baseModelId, outputId, isComponent, std::vector<Guid>());
}

// The result is true once a load has been handed to the manager, not when it has finished. It is
// false if the request was overtaken or if a placeholder was loaded at once.
engine::Task<bool> RemoteActions::AddRemoteModel(int instance, Guid modelId, std::optional<Guid> outputId,
                                                 bool isComponent, std::vector<Guid> additiveExperiences) {
  // The number tells requests for the same id apart. If request 7 is removed and the id is added
  // again as 8, the first finds 8 on resuming, stops, and leaves the entry to the second.
  const int lookup = lookups_[instance] = ++lastLookup_;
  FollowLookups();
  std::shared_ptr<CADFile> file = co_await LibraryManager::Instance->GetCADFileFromGUIDAsync(modelId);
  const auto current = lookups_.find(instance);
  if (current == lookups_.end() || current->second != lookup) co_return false;  // removed in the meantime
  lookups_.erase(current);

  const Guid fileId = outputId.value_or(modelId);
  // Compared by the id of the output where there is one, because a slice's record carries that and
  // not its base model's.
  const std::shared_ptr<LayoutComponent> restored = RecordOfRestored(instance, fileId);
  // If a transform is already waiting, the pose is known and nobody has to supply it later.
  // Otherwise the entry stays until a transform arrives or this user takes over; true marks a new
  // component, false a restored one.
  if (isComponent && !actions_.Contains(KeyOf(instance, InteractionMode::ComponentGrab)))
    unplaced_[instance] = !restored;
  if (outputId) file = LayoutFiles::OutputOf(file, *outputId);
  // A file with nothing but ids still creates the instance, so that later edits to it find their
  // target.
  if (!file) {
    Log::Error("Failed to find file, {} ID={}", outputId ? "output" : "model", fileId.ToText());
    file = std::make_shared<CADFile>();
    file->Id = fileId;
    file->Name = fileId.ToText();
    if (outputId) (file->BaseModelCADFile = std::make_shared<CADFile>())->Id = modelId;  // for its record
    layoutManager_->LoadMissingModel(file, instance, isComponent, false);
    FollowLookups();
    co_return false;
  }

  // Entered before the load begins, so that the failure handler recognises the instance however
  // early the load fails.
  downloads_.insert(instance);
  layoutManager_->LoadModel({.file = file,
                             .instanceId = instance,
                             .isComponent = isComponent,
                             .onCompleted =
                                 [actions = engine::Ref(this), instance](SceneObject*) {
                                   // The load can outlast this object, hence the reference that is
                                   // tested first.
                                   if (actions) actions->downloads_.erase(instance);
                                 },
                             .additiveExperiences = std::move(additiveExperiences),
                             .savedLayoutComponent = restored});
  co_return true;
}

// A restored component keeps its record, because this user may be the next to save the layout. Not its lock: if it has
// one by now, the presenter publishes that after it.
std::shared_ptr<LayoutComponent> RemoteActions::RecordOfRestored(int instance, Guid fileId) const {
  const auto removed = registry_->GetRemovedLayoutData(instance);
  // The same instance id with another file is a different model, which is treated as new.
  if (!removed || removed->GUID != fileId) return nullptr;
  // A copy, so that changing the lock below leaves the removed record as it was.
  std::shared_ptr<LayoutComponent> record = removed->Clone();
  if (record->Type == LayoutComponent::ComponentType::Locked) record->Type = LayoutComponent::ComponentType::Movable;
  return record;
}

void RemoteActions::PoseableComponentAdd(int instance, const std::string& poseableModelName) {
  if (const auto file = PoseableModelManager::Instance->GetPoseableModelByName(poseableModelName))
    layoutManager_->LoadPosedModel(file, instance, false, nullptr);
  else
    Log::Error("Unable to find poseable model, ensure all clients are using the same version of application");
}

void RemoteActions::SceneryComponentAdd(int sceneryInstance, int componentInstance, const std::string& meshName) {
  StartRoutine(
      SplitOffWhenLoaded([=] { return SceneryParts::SplitOffScenery(sceneryInstance, componentInstance, meshName); }));
}

void RemoteActions::SubComponentAdd(int rootInstance, int componentInstance, const std::string& meshName) {
  StartRoutine(
      SplitOffWhenLoaded([=] { return SceneryParts::SplitOffComponent(rootInstance, componentInstance, meshName); }));
}

// The presenter may have its model, or the detail that it belongs to, before this user.
engine::Routine RemoteActions::SplitOffWhenLoaded(std::function<ComponentInstance*()> splitOff) {
  // Both are needed: the manager's own state does not cover a model whose file is still being
  // looked up.
  const auto hasLoaded = [this] { return lookups_.empty() && !layoutManager_->IsLoading(); };
  if (!hasLoaded()) Log::Warning("A part is split off while ProductionLayoutManager is still processing Model loads");
  co_await engine::Until(hasLoaded);
  // There are at most two attempts. A null result is final unless a detail is loading, since only
  // that could still bring the mesh.
  if (splitOff() || !layout_->IsLoadingDetail()) co_return;
  co_await engine::Until([this] { return !layout_->IsLoadingDetail(); });
  splitOff();
}

void RemoteActions::PointCloudAdd(int instanceId, engine::Guid id, uint32_t readOneInEvery) {
  StartRoutine(AddListedPointCloud(instanceId, id, readOneInEvery));
}

// Shares lookups_ and its counter with AddRemoteModel, so Forget stops a scan's lookup in the same
// way as a model's.
engine::Routine RemoteActions::AddListedPointCloud(int instanceId, engine::Guid id, uint32_t readOneInEvery) {
  const int lookup = lookups_[instanceId] = ++lastLookup_;
  FollowLookups();
  std::shared_ptr<CADFile> file = co_await PointCloudManager::Instance->GetPointCloudFile(id);
  const auto current = lookups_.find(instanceId);
  if (current == lookups_.end() || current->second != lookup) co_return;  // removed in the meantime
  lookups_.erase(current);
  const bool isListed = file != nullptr;
  if (!isListed) {  // the others have it: a save by this user must keep it
    file = std::make_shared<CADFile>();
    file->Id = id;
    file->Name = id.ToText();
  }
  layoutManager_->LoadPointCloud(file, instanceId, readOneInEvery);
  // The id only served as a name for the file, so it is not kept as the name of the component.
  if (const auto record = registry_->GetLayoutDataById(instanceId); record && !isListed) record->Name.clear();
  // The early return above needs no such call, because Forget or the newer request has already
  // made it.
  FollowLookups();
}

// The extents are half sizes. With (150, 200, 0) the scale becomes (300, 400, 0), whose length is
// 500, so 0.5 is reported as the model's size.
void RemoteActions::MissingComponentBounds(int instance, Vec3 extents) {
  ComponentInstance* placeholder = FindComponent(instance);
  if (!placeholder || placeholder->Owner().ChildCount() == 0) return;
  // A message that comes after the real model has loaded must not rescale it, so the first child
  // has to be a placeholder. The length is not finite if any coordinate is infinite or not a
  // number, so one test covers all three.
  if (!placeholder->Owner().Child(0)->Get<MissingModelPlaceholder>() || !std::isfinite(glm::length(extents))) return;
  if (MeshNodeViewModel* node = placeholder->MeshNodeVM()) {
    // The box grows around its present centre: with a centre of 10 and an extent of 100 on an axis
    // it runs from -90 to 110.
    const Vec3 centre = node->RendererBounds().Centre();
    node->SetRendererBounds({centre - extents, centre + extents});
  }
  placeholder->Owner().SetLocalScale(2.0f * extents);
  placeholder->SetMissingComponentBounds(2.0f * extents);
  ApplicationManager::Instance().ModelLoaded(glm::length(2.0f * extents) / 1000);
}

// Edits that wait for their component -------------------------------------------------------------------

// A newer edit replaces a waiting one of its kind, even if it can be applied immediately.
void RemoteActions::WhenLoaded(int instance, InteractionMode kind, std::function<void(ComponentInstance&)> edit) {
  // A component that is already here is edited at once, even while other models are loading.
  if (ComponentInstance* component = FindComponent(instance)) {
    actions_.Cancel(KeyOf(instance, kind));
    return edit(*component);
  }
  // The component is looked up when the edit is applied, because no pointer to it exists yet. The
  // result is true only after the edit has been made.
  const auto apply = [=] {
    if (!ApplicationManager::Instance().IsEverythingLoaded()) return false;
    ComponentInstance* component = FindComponent(instance);
    if (component) edit(*component);
    return component != nullptr;
  };
  actions_.Add(apply, KeyOf(instance, kind));
}

// Edits of the previous presenter that still wait must not be applied after this user's own edits.
void RemoteActions::CatchUpAsPresenter() {
  // This runs whenever a component is placed, so it has to be harmless for a user whose layout is
  // not active.
  if (!layout_->IsActive()) return;
  actions_.CatchUp();
  // Entries whose component has not arrived stay for a later call. TakeOver runs during the
  // erasure, so nothing that it calls may change unplaced_.
  std::erase_if(unplaced_, [this](const auto& entry) {
    ComponentInstance* component = FindComponent(entry.first);
    if (component) TakeOver(*component, entry.second);
    return component != nullptr;
  });
  const ISessionControl* session = ISessionControl::Instance;
  if (session && session->IsLastPresenterHere()) moved_.clear();  // who hands over has put down what they held
  // The set is emptied before the loop, which therefore walks its own copy and handles each id
  // once. Unlike above, ids without a component are dropped.
  for (const int id : std::exchange(moved_, {}))
    if (ComponentInstance* component = FindComponent(id)) layoutManager_->ReturnToRecordedPlace(*component);
}

// The presenter before left while it was loading, so nobody has sent its pose or, for a new one, its undo record.
void RemoteActions::TakeOver(ComponentInstance& component, bool isNew) const {
  if (!isNew) return component.UpdateTransform();
  // Placed before its pose is read, so that the undo record holds the place where the user finds
  // it.
  layoutManager_->PlaceBeforeUser(component);
  const auto [position, rotation] = component.LayoutPose();
  UndoManager::Instance().Record(std::make_shared<AddAction>(component.InstanceId(), component.ModelId(), position,
                                                             rotation, true,
                                                             component.LinkedLayoutData()->AdditiveExperiences));
}

void RemoteActions::ComponentTransform(int instance, Vec3 position, Vec3 rotation, bool isAnimating) {
  // A move that has to wait is animated when it is applied, even if it was sent without animation.
  isAnimating = isAnimating || !FindComponent(instance);
  // The pose has now been sent, so a takeover has nothing left to supply.
  unplaced_.erase(instance);
  // A replay repeats moves that are already made, so it must not mark them as possibly unfinished.
  // Only live ones may have to be put back by CatchUpAsPresenter.
  if (!SessionState::Instance().IsReplaying(SessionState::Replay::Layout)) moved_.insert(instance);
  const auto& notLoaded = registry_->UnplacedComponents();
  if (const auto found = notLoaded.find(instance); found != notLoaded.end()) {  // a save writes its record
    found->second->Position = PoseText::FromPosition(position);
    found->second->Orientation = PoseText::FromRotation(engine::FromAngles(rotation));
    found->second->Status = LayoutComponent::ComponentStatus::Moved;
  }
  // AddRemoteModel looks for this same key to learn whether a pose is waiting.
  WhenLoaded(instance, InteractionMode::ComponentGrab,
             [=](ComponentInstance& component) { component.SetTransform(position, rotation, isAnimating); });
}

// Locking and unlocking share one key, so the later wins: a lock followed by an unlock during
// loading leaves only the unlock waiting.
void RemoteActions::ComponentLock(int instance) {
  WhenLoaded(instance, InteractionMode::ComponentLock,
             [=, this](ComponentInstance&) { layout_->LockComponent(instance); });
}

// Unlocking waits too, because the component may still be loading with a stored lock.
void RemoteActions::ComponentUnlock(int instance) {
  // An instance that is neither here nor among the unplaced has no stored lock to undo, so
  // withdrawing a waiting lock is enough.
  if (!FindComponent(instance) && !registry_->UnplacedComponents().contains(instance))
    return actions_.Cancel(KeyOf(instance, InteractionMode::ComponentLock));
  WhenLoaded(instance, InteractionMode::ComponentLock,
             [=, this](ComponentInstance&) { layout_->UnlockComponent(instance); });
}

// A component without a pose controller uses up the edit with no effect, because WhenLoaded only
// asks whether the component exists.
void RemoteActions::PoseablePoseChange(int instance, int poseIndex) {
  WhenLoaded(instance, InteractionMode::PoseChange, [=](ComponentInstance& figure) {
    if (auto* poses = figure.Owner().GetBelow<PoseController>(engine::Reach::InactiveToo)) poses->SetPose(poseIndex);
  });
}

// The index and colour pass through unchanged, including the -1 that DissolveGroups publishes for
// members it takes out.
void RemoteActions::GroupingComponent(int instance, int groupIndex, Vec3 colour) {
  WhenLoaded(instance, InteractionMode::ComponentGrouping,
             [=](ComponentInstance&) { GroupingManager::Instance->GroupingComponent(instance, groupIndex, colour); });
}

// For other features ----------------------------------------------------------------------------------

void RemoteActions::SealerGunLine(int instanceId, const std::vector<Vec3>& points) {
  DrawMeshLineManager::Instance->ReceiveSegment(instanceId, points);
}

// The argument is ignored, as the manager is asked to erase client lines without naming an
// instance.
void RemoteActions::EraseSealerLines(int) {
  DrawMeshLineManager::Instance->EraseClientLines();
}

void RemoteActions::EraseSealerLine(int instance) {
  DrawMeshLineManager::Instance->EraseClientLine(instance);
}

void RemoteActions::AutoDimension(int instance, Vec3 properties, Vec3 pointA, Vec3 pointB) {
  if (MeasurementBehaviour* tool = MeasurementBehaviour::Instance)
    tool->UpdateAutoDimension(instance, properties, pointA, pointB);
}

// This does not go through WhenLoaded: for an id that is not here yet the request is logged and
// dropped.
void RemoteActions::UngroupComponent(int instance, const std::string& nodeName) {
  const ComponentInstance* model = FindComponent(instance);
  if (!model) return Log::Error("No Component Instance available for ID = {}", instance);
  UngroupManager::Instance->UngroupNodeFromName(*model, nodeName);
}

// Passes the id on rather than a component, so no lookup is made here and an unknown id is left to
// the manager.
void RemoteActions::UngroupComponentUndo(int instance, const std::string& nodeName) {
  UngroupManager::Instance->UndoUngroup(instance, nodeName);
}

}  // namespace brindlow
