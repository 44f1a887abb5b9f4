// Applies edits without publishing or recording them: the presenter's, and this user's own once they are published.
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "experiences/animation/AnimationManager.h"
#include "inspection/hiding/HideShowManager.h"
#include "inspection/measuring/MeasurementBehaviour.h"
#include "inspection/pmi/PMIManager.h"
#include "inspection/structure/ProductStructureManager.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layout/editing/LayoutFiles.h"
#include "layout/editing/poses/PoseController.h"
#include "layout/editing/ProductionLayoutManager.h"
#include "layout/editing/SceneryParts.h"
#include "layout/editing/tools/DrawMeshLineManager.h"
#include "layout/editing/ungroup/UngroupManager.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/SceneryAssembly.h"
#include "layoutmodel/components/SceneUpdates.h"
#include "layoutmodel/groups/GroupingManager.h"
#include "layoutmodel/library/LibraryManager.h"
#include "layoutmodel/library/PoseableModelManager.h"
#include "layoutmodel/swap/OriginalComponentModel.h"
#include "manipulation/box/ManipulationManager.h"
#include "manipulation/materials/SwapMaterialManager.h"
#include "model/tree/MeshNodeViewModel.h"
#include "shell/SessionState.h"

namespace brindlow {

using engine::Guid;
using engine::Log;
using engine::SceneObject;
using engine::Vec3;

namespace {

// Carries out edits that arrive by instance id, often before the model they concern has loaded. An
// added model is first looked up in the library, then handed to the layout manager; lookups_
// tracks the first stage and IsLoading the second. Edits to a component pass through WhenLoaded,
// which applies them at once or leaves them in actions_ under a key of instance and kind.
// RemoveComponent has to clear all of these, or a late result could reach a component that is gone
// or an id that is in use again.
constexpr InteractionMode kKindsOfEdit[] = {InteractionMode::ComponentGrab, InteractionMode::ComponentLock,
                                            InteractionMode::PoseChange, InteractionMode::ComponentGrouping};

// One slot for each kind of edit to an instance, so a waiting move and a waiting lock don't
// replace each other.
std::string KeyOf(int instance, InteractionMode kind) {
  return fmt::format("{} {}", instance, static_cast<int>(kind));
}

// Accepts null, so callers can pass the result of a lookup directly.
void DropBoxAround(const ComponentInstance* component) {
  if (component) ManipulationManager::Instance->IfManipulatingDisableManipulation(component);
}

}  // namespace

// Adding ----------------------------------------------------------------------------------------------

engine::Task<bool> LayoutBehaviour::ComponentAdd(int instance, Guid modelId, bool isComponent,
                                                 std::vector<Guid> additiveExperiences) {
  return AddRemoteModel(instance, modelId, std::nullopt, isComponent, std::move(additiveExperiences));
}

engine::Task<> LayoutBehaviour::SliceComponentAdd(int instanceId, Guid outputId, Guid baseModelId, bool isComponent) {
  // The output is found inside its base model, so it is the base that gets looked up. The result
  // is dropped, as a failure has already been logged.
  co_await AddRemoteModel(instanceId, baseModelId, outputId, isComponent, std::vector<Guid>());
}

engine::Task<bool> LayoutBehaviour::AddRemoteModel(int instance, Guid modelId, std::optional<Guid> outputId,
                                                   bool isComponent, std::vector<Guid> additiveExperiences) {
  // The number tells this request from a later one for the same id. If instance 7 is added as
  // lookup 1, removed and added again as lookup 2, the first request finds 2 when it resumes and
  // gives up.
  const int lookup = lookups_[instance] = ++lastLookup_;
  std::shared_ptr<CADFile> file = co_await LibraryManager::Instance->GetCADFileFromGUIDAsync(modelId);
  const auto current = lookups_.find(instance);
  if (current == lookups_.end() || current->second != lookup) co_return false;  // removed in the meantime
  // Must go on failure as well, because SplitOffWhenLoaded waits for lookups_ to be empty. No wait
  // follows, so the load is requested before anyone can see the gap.
  lookups_.erase(current);

  const Guid fileId = outputId.value_or(modelId);
  if (outputId) file = LayoutFiles::OutputOf(file, *outputId);
  if (!file) {
    Log::Error("Failed to find file, {} ID={}", outputId ? "output" : "model", fileId.ToText());
    file = std::make_shared<CADFile>();
    file->Id = fileId;
    file->Name = fileId.ToText();
    if (outputId) (file->BaseModelCADFile = std::make_shared<CADFile>())->Id = modelId;  // for its record
    layoutManager_->LoadMissingModel(file, instance, isComponent, false);
    co_return false;
  }

  layoutManager_->LoadModel({.file = file,
                             .instanceId = instance,
                             .isComponent = isComponent,
                             .additiveExperiences = std::move(additiveExperiences),
                             .savedLayoutComponent = RecordOfRestored(instance, fileId)});
  co_return true;
}

// A restored component keeps its record, because this user may be the next to save the layout. Not its lock: if it has
// one by now, the presenter publishes that after it.
std::shared_ptr<LayoutComponent> LayoutBehaviour::RecordOfRestored(int instance, Guid fileId) const {
  // An id may have been used for a different model before, so the old record counts only if its
  // file matches. For a slice that is the id of the output, not of the base model.
  const auto removed = registry_->GetRemovedLayoutData(instance);
  if (!removed || removed->GUID != fileId) return nullptr;
  // Works on a copy, so clearing the lock leaves the stored record of the removal unchanged.
  std::shared_ptr<LayoutComponent> record = removed->Clone();
  if (record->Type == LayoutComponent::ComponentType::Locked) record->Type = LayoutComponent::ComponentType::Movable;
  return record;
}

void LayoutBehaviour::PoseableComponentAdd(int instance, const std::string& poseableModelName) {
  if (const auto file = PoseableModelManager::Instance->GetPoseableModelByName(poseableModelName))
    layoutManager_->LoadPosedModel(file, instance, false, nullptr);
  else
    Log::Error("Unable to find poseable model, ensure all clients are using the same version of application");
}

void LayoutBehaviour::SceneryComponentAdd(int sceneryInstance, int componentInstance, const std::string& meshName) {
  StartRoutine(SplitOffWhenLoaded(sceneryInstance, componentInstance, meshName));
}

// The name is taken by value because the routine outlives the call that started it, and a
// reference could dangle during the wait.
engine::Routine LayoutBehaviour::SplitOffWhenLoaded(int sceneryInstance, int componentInstance, std::string meshName) {
  // Both stages count: a model still being looked up isn't yet known to the layout manager. Any
  // load holds this up, not just that of the scenery concerned.
  const auto hasLoaded = [this] { return lookups_.empty() && !layoutManager_->IsLoading(); };
  if (!hasLoaded())
    Log::Warning("SceneryComponentAdd request came in while ProductionLayoutManager is still processing Model loads");
  co_await engine::Until(hasLoaded);
  SceneryParts::SplitOffScenery(sceneryInstance, componentInstance, meshName);
}

void LayoutBehaviour::SubComponentAdd(int rootInstance, int componentInstance, const std::string& meshName) {
  SceneryParts::SplitOffComponent(rootInstance, componentInstance, meshName);
}

void LayoutBehaviour::MissingComponentBounds(int instance, Vec3 extents) {
  ComponentInstance* placeholder = FindComponent(instance);
  if (!placeholder || placeholder->Owner().ChildCount() == 0) return;
  // Resizes nothing but the placeholder cube, so a real model that has loaded meanwhile keeps its
  // scale. Extents containing NaN or infinity are refused here too.
  if (placeholder->Owner().Child(0)->Name() != "MissingComponentCube" || !std::isfinite(glm::length(extents))) return;
  if (MeshNodeViewModel* node = placeholder->MeshNodeVM()) {
    // Extents are half sizes. With (1, 2, 3) the bounds reach that far to either side of the
    // centre, and the cube is scaled to (2, 4, 6).
    const Vec3 centre = node->RendererBounds().Centre();
    node->SetRendererBounds({centre - extents, centre + extents});
  }
  placeholder->Owner().SetLocalScale(2.0f * extents);
  placeholder->SetMissingComponentBounds(2.0f * extents);
  // Passes on the full diagonal divided by 1000: extents of (300, 400, 0) give a size of (600,
  // 800, 0), a diagonal of 1000 and so a value of 1.
  ApplicationManager::Instance().ModelLoaded(glm::length(2.0f * extents) / 1000);
}

// Removing and locking --------------------------------------------------------------------------------

void LayoutBehaviour::RemoveComponent(int instanceId, bool isComponent) {
  for (const InteractionMode kind : kKindsOfEdit) actions_.Cancel(KeyOf(instanceId, kind));  // the id may be used again
  const LayoutModelInstance* model = FindComponent(instanceId);
  // Scenery is kept apart from components in the registry, so isComponent decides which of the two
  // the id refers to.
  if (!isComponent)
    model = registry_->HasSceneryInstance(instanceId) ? registry_->GetSceneryForInstance(instanceId) : nullptr;

  if (model) {
    SceneObject& object = model->Owner();
    // The box, the swapped alternatives and the managers let go of the object while it still
    // exists; the registry entry and the object itself go after them.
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
    object.SetActive(false);
    Owner().World().Destroy(&object);
    RefreshBrowser();
  } else {
    // Nothing has been placed yet. Without its entry, a pending lookup stops when it resumes; a
    // load already under way is cancelled, and a record without a model is dropped.
    lookups_.erase(instanceId);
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
  // The record of an unplaced component takes precedence over the one found by id.
  if (unplaced != registry_->UnplacedComponents().end()) record = unplaced->second;
  // Scenery has its own type, which writing Locked or Movable would overwrite.
  if (!record || record->Type == Scenery) return;
  record->Type = isLocked ? Locked : Movable;
  // A locked component mustn't stay in the manipulation box, where it could still be moved.
  if (isLocked) DropBoxAround(FindComponent(instanceId));
  // Needs the new type already in the record, since it reads the lock from there.
  ShowLockState(instanceId);
  LayoutState::Instance().LockChanged(instanceId, isLocked);
  OnComponentLockedStateChanged(instanceId, isLocked);
}

// Edits that wait for their component -------------------------------------------------------------------

// A newer edit replaces a waiting one of its kind, even if it can be applied immediately.
void LayoutBehaviour::WhenLoaded(int instance, InteractionMode kind, std::function<void(ComponentInstance&)> edit) {
  if (ComponentInstance* component = FindComponent(instance)) {
    actions_.Cancel(KeyOf(instance, kind));
    return edit(*component);
  }
  // Keeps the id instead of a pointer and looks the component up at each attempt, as it may appear
  // or vanish in between. The result says whether the edit was applied.
  const auto apply = [=] {
    // Waits for the whole layout, not just for this component.
    if (!ApplicationManager::Instance().IsEverythingLoaded()) return false;
    ComponentInstance* component = FindComponent(instance);
    if (component) edit(*component);
    return component != nullptr;
  };
  actions_.Add(apply, KeyOf(instance, kind));
}

// Edits of the previous presenter that still wait must not be applied after this user's own edits.
void LayoutBehaviour::CatchUpAsPresenter() {
  if (isActive_) actions_.CatchUp();
}

bool LayoutBehaviour::UnprocessedRequests() const {
  // Without a listener there is nothing to process, so the answer is false.
  return Listener() && (IsProcessingActions() || Listener()->ProcessingState());
}

void LayoutBehaviour::ComponentTransform(int instance, Vec3 position, Vec3 rotation, bool isAnimating) {
  // Decided when the request arrives: a move that has to wait is later applied as animating, even
  // if the caller passed false.
  isAnimating = isAnimating || !FindComponent(instance);
  WhenLoaded(instance, InteractionMode::ComponentGrab,
             [=](ComponentInstance& component) { component.SetTransform(position, rotation, isAnimating); });
}

void LayoutBehaviour::ComponentLock(int instance) {
  WhenLoaded(instance, InteractionMode::ComponentLock, [=, this](ComponentInstance&) { LockComponent(instance); });
}

// Unlocking waits too, because the component may still be loading with a stored lock.
void LayoutBehaviour::ComponentUnlock(int instance) {
  // With neither a component nor an unplaced record there is no stored lock to undo, so dropping a
  // waiting lock is enough.
  if (!FindComponent(instance) && !registry_->UnplacedComponents().contains(instance))
    return actions_.Cancel(KeyOf(instance, InteractionMode::ComponentLock));
  // Shares its kind with locking, so the later of the two requests wins: a lock followed by an
  // unlock leaves just the unlock waiting.
  WhenLoaded(instance, InteractionMode::ComponentLock, [=, this](ComponentInstance&) { UnlockComponent(instance); });
}

void LayoutBehaviour::PoseablePoseChange(int instance, int poseIndex) {
  WhenLoaded(instance, InteractionMode::PoseChange, [=](ComponentInstance& figure) {
    // Searches inactive objects too, so a hidden figure still takes its pose. A model without a
    // controller is left as it is.
    if (auto* poses = figure.Owner().GetBelow<PoseController>(engine::Reach::InactiveToo)) poses->SetPose(poseIndex);
  });
}

void LayoutBehaviour::GroupingComponent(int instance, int groupIndex, Vec3 colour) {
  WhenLoaded(instance, InteractionMode::ComponentGrouping,
             [=](ComponentInstance&) { GroupingManager::Instance->GroupingComponent(instance, groupIndex, colour); });
}

// For other features ----------------------------------------------------------------------------------

void LayoutBehaviour::SealerGunLine(int instanceId, const std::vector<Vec3>& points) {
  DrawMeshLineManager::Instance->ReceiveSegment(instanceId, points);
}

void LayoutBehaviour::EraseSealerLines(int) {
  DrawMeshLineManager::Instance->EraseClientLines();
}

void LayoutBehaviour::EraseSealerLine(int instance) {
  DrawMeshLineManager::Instance->EraseClientLine(instance);
}

void LayoutBehaviour::AutoDimension(int instance, Vec3 properties, Vec3 pointA, Vec3 pointB) {
  if (MeasurementBehaviour* tool = MeasurementBehaviour::Instance)
    tool->UpdateAutoDimension(instance, properties, pointA, pointB);
}

void LayoutBehaviour::UngroupComponent(int instance, const std::string& nodeName) {
  const ComponentInstance* model = FindComponent(instance);
  // Unlike the edits above, this doesn't wait for the model: a request that comes too early is
  // logged and lost.
  if (!model) return Log::Error("No Component Instance available for ID = {}", instance);
  UngroupManager::Instance->UngroupNodeFromName(*model, nodeName);
}

bool LayoutBehaviour::IsUngroupNodeLoading(int instanceId, const std::string& nodeName) const {
  const ComponentInstance* model = FindComponent(instanceId);
  // A node that is already there isn't loading, whatever else may be.
  if (model && UngroupManager::GetChildUngroupNodeByName(*model, nodeName)) return false;
  // Counts any lookup, load or ungrouping, not just those of this model. False therefore means
  // that the node exists or that no work is left that could still bring it.
  return !lookups_.empty() || layoutManager_->IsLoading() || UngroupManager::Instance->IsProcessing();
}

void LayoutBehaviour::UngroupComponentUndo(int instance, const std::string& nodeName) {
  UngroupManager::Instance->UndoUngroup(instance, nodeName);
}

}  // namespace brindlow
