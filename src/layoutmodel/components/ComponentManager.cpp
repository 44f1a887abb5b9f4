/*
 * Keeps track of what stands in the layout: the record of each container, the component or scenery
 * behind an instance id, and how often a model file is in use. Add places a container and stores
 * its record before the ComponentInstance is given its id. Remove takes these entries out again,
 * but keeps the record, the group and the scenery's parts under the id for later questions. New
 * ids come from one counter, which is also pushed past ids that are handed in. The lookups return
 * null for an id that is unknown or whose object is gone.
 */
#include "layoutmodel/components/ComponentManager.h"

#include <algorithm>
#include <limits>

#include "engine/core/Living.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/Hierarchy.h"
#include "layoutmodel/components/SceneryAssembly.h"
#include "layoutmodel/components/SceneUpdates.h"
#include "layoutmodel/groups/GroupedComponent.h"
#include "layoutmodel/LayoutActions.h"
#include "layoutmodel/LayoutState.h"
#include "layoutmodel/package/Layout.h"
#include "layoutmodel/package/PoseText.h"
#include "model/tree/AssemblyDictionary.h"
#include "model/tree/MeshNodeViewModel.h"
#include "shell/ApplicationManager.h"
#include "shell/SessionState.h"

namespace brindlow {

using engine::Log;
using engine::Reach;
using engine::SceneObject;
using engine::Vec3;

COMPONENT(ComponentManager)

namespace {

constexpr std::string_view kFixedOrigin = "_FixedOrigin";  // ends the name of a scenery's parent

// The top node of the model in a container; none when it has no view model.
MeshNodeViewModel* ModelRoot(const SceneObject& container, const CADFile& file) {
  MeshNodeViewModel* first = container.ChildCount() > 0 ? container.Child(0)->Get<MeshNodeViewModel>() : nullptr;
  MeshNodeViewModel* own = container.Get<MeshNodeViewModel>();
  // The container's own view model counts if it has no children or the file has no id; otherwise
  // the first child's does, even if that is missing.
  return own && (container.ChildCount() == 0 || file.Id.IsEmpty()) ? own : first;
}

// Users who can't load the model show a placeholder of this size.
void PublishBounds(int instanceId, const MeshNodeViewModel& root, float layoutScale) {
  ILayoutActionListener* listener = SessionState::Publish(ApplicationManager::Instance().LayoutActionListener());
  if (listener)
    listener->MissingComponentBounds(instanceId,
                                     root.RendererBounds().Extents() * root.Owner().WorldScale().x / layoutScale);
}

ComponentManager::Record NewSceneryRecord(const SceneObject& container, const CADFile& file) {
  ComponentManager::Record record = std::make_shared<LayoutComponent>();
  // A slice also has to name the model it was cut from, which only the derived record can hold.
  if (file.BaseModelCADFile) {
    const auto slice = std::make_shared<LayoutComponentSliceFile>();
    slice->BaseModelGUID = file.BaseModelCADFile->Id;
    record = slice;
  }
  record->Name = container.Name();
  record->Station = ComponentManager::DEFAULT_STATION;
  record->Type = LayoutComponent::ComponentType::Scenery;
  record->Status = LayoutComponent::ComponentStatus::New;
  record->Position = PoseText::FromPosition(container.LocalPosition());
  record->GUID = file.Id;
  return record;
}

}  // namespace

ComponentInstance* FindComponent(int instanceId) {
  return ComponentManager::Instance ? ComponentManager::Instance->GetComponentForInstance(instanceId) : nullptr;
}

float BaseUnitScale() {
  const std::shared_ptr<CADFile>& base = ApplicationManager::Instance().CurrentBaseCADFile();
  // A missing file and a scale of zero or less both give 1, so callers can multiply without a
  // test.
  return base && base->UnitScale > 0 ? base->UnitScale : 1;
}

// Adding and removing -------------------------------------------------------------------------------

void ComponentManager::Add(SceneObject& meshContainer, std::shared_ptr<CADFile> file, Record record, int instanceId,
                           bool isRepositioned) {
  assert(file && record);
  // A taken id is turned down before anything has been changed, so the container stays as it was.
  if (const ComponentInstance* taken = GetComponentForInstance(instanceId)) {
    Log::Error("Invalid component instance ID {} already used {}!", instanceId, taken->ModelId().ToText());
    return;
  }
  RaiseNextId(instanceId);
  meshContainer.SetName(file->Name);
  const MeshNodeViewModel* root = ModelRoot(meshContainer, *file);
  if (record->Type == LayoutComponent::ComponentType::Scenery)
    AddScenery(meshContainer, file, instanceId);
  else if (root)
    root->Owner().SetLocalPosition(-root->CentreR() * root->Owner().LocalScale().x);
  // A point cloud is left where it is, as its pose doesn't come from the record.
  if (!dynamic_cast<LayoutComponentPointCloud*>(record.get())) Place(meshContainer, *file, *record);

  // Store the record first: registering the instance raises events whose handlers look it up.
  const bool canBeAddedAgain = !file->Id.IsEmpty() || file->IsPosedModel;  // not the detail of an ungrouped node
  // The record is moved away here and must not be read below. The null file keeps Remove from
  // lowering a count that was never raised.
  StoreRecord(meshContainer, std::move(record), instanceId, canBeAddedAgain ? file : nullptr);
  if (canBeAddedAgain) {
    AddToLoadedFilesDict(file);
    AddToRecentFiles(file);
  }
  ComponentInstance* instance = ComponentInstance::AddTo(meshContainer);
  instance->SetOriginalRotation(file->AxisRotation());
  instance->SetReferences(instanceId, file->Id, file);
  // Marks the record as moved and publishes the pose when sharing. It needs the id that
  // SetReferences has just been given.
  if (isRepositioned) instance->UpdateTransform();
  if (root) PublishBounds(instanceId, *root, WorldScale());
  SceneUpdates::MeshesAdded(meshContainer);
}

void ComponentManager::Place(SceneObject& container, const CADFile& file, LayoutComponent& record) {
  if (record.Station.empty()) record.Station = DEFAULT_STATION;
  container.SetParent(&GetStation(record.Station), engine::KeepPose::Local);
  // In a scaled layout the container's own scale goes back to 1, so that it takes its size from
  // the layout by way of the station.
  if (!engine::AreEqual(Owner().LocalScale(), Vec3(1))) container.SetLocalScale(Vec3(1));
  // An orientation in the record replaces the file's axis rotation; the two aren't combined. It
  // has to be set before PositionFromGlobal, which measures the turned container.
  container.SetLocalRotation(record.Orientation.empty() ? file.AxisRotation()
                                                        : PoseText::ToRotation(record.Orientation));
  if (record.Position.empty() && !record.GlobalPosition.empty()) {
    // The result is written into the record, so the next placing finds a local position and skips
    // this step.
    record.Position = PoseText::FromPosition(PositionFromGlobal(container, file, record));
    calculatedComponentPositions_[record.InstanceID] = record.Position;
  }
  container.SetLocalPosition(PoseText::ToPosition(record.Position));
}

Vec3 ComponentManager::PositionFromGlobal(SceneObject& container, const CADFile& file, const LayoutComponent& record) {
  Vec3 origin = PoseText::ToPosition(record.GlobalPosition) * BaseUnitScale();
  // The global position is turned by the file's axis rotation as well, except in layouts from this
  // one source.
  if (LayoutState::Instance().Source != LayoutSourceType::ExtractTopLevelUtility) origin = file.AxisRotation() * origin;
  // With the container at zero, the child's pose below shows only the offset that it has within
  // the layout.
  container.SetLocalPosition(Vec3(0));
  // The global position is meant for the child and not for the container. For an origin of (10, 0,
  // 0) and a child offset by (1, 0, 0), the container goes to (9, 0, 0), before the scenery's
  // offset is added.
  if (container.ChildCount() > 0) origin -= Hierarchy::PoseUnder(*container.Child(0), &Owner()).position;
  return origin + sceneryOffset_;
}

void ComponentManager::AddFixedAssembly(std::shared_ptr<CADFile> file, int instanceId, SceneObject& meshContainer,
                                        bool storeLayout, Record sceneryLayout) {
  assert(file);
  RaiseNextId(instanceId);
  // Only the first scenery is remembered here; later ones don't replace it.
  if (!firstScenery_) firstScenery_ = &meshContainer;
  SceneObject* origin =
      engine::World::Get().Create(meshContainer.Name() + std::string(kFixedOrigin), &DefaultStation());
  // The offset sits on a parent made for this purpose, so the container keeps its own local pose.
  // Remove destroys that parent once it is empty.
  origin->SetLocalPosition(sceneryOffset_);
  meshContainer.SetParent(origin, engine::KeepPose::Local);
  AddScenery(meshContainer, file, instanceId);
  // A given record is preferred to a new one. No file is passed on, so fixed scenery isn't counted
  // among the loaded files.
  if (storeLayout)
    StoreRecord(meshContainer, sceneryLayout ? sceneryLayout : NewSceneryRecord(meshContainer, *file), instanceId,
                nullptr);
  SceneUpdates::MeshesAdded(meshContainer);
}

void ComponentManager::AddScenery(SceneObject& container, std::shared_ptr<CADFile> file, int instanceId) {
  auto* scenery = container.Add<SceneryAssembly>();
  scenery->Initialise(std::move(file), instanceId, container.Name());
  sceneryInstances_[instanceId] = scenery;
  // Stays set until LoadedSceneryFiles is asked for the list.
  loadedSceneryChangedSinceDisplay_ = true;
}

void ComponentManager::StoreRecord(SceneObject& container, Record record, int instanceId,
                                   std::shared_ptr<CADFile> countedFile) {
  // The id is in use again, so it may no longer be reported as unplaced or removed.
  unplaced_.erase(instanceId);
  removed_.erase(instanceId);
  // A container that is stored a second time keeps its entry and its place in the order, and only
  // the contents are replaced. The map holds iterators into components_, so that container must
  // keep them valid when other entries come and go.
  const auto [slot, isNew] = byContainer_.try_emplace(container.Key());
  if (isNew) slot->second = components_.emplace(components_.end());
  *slot->second = {&container, std::move(record), std::move(countedFile)};
}

void ComponentManager::Remove(int instanceId, SceneObject& container) {
  if (AssemblyDictionary::Instance) AssemblyDictionary::Instance->RemoveAssembly(instanceId);
  if (HasSceneryInstance(instanceId)) SceneUpdates::MeshesRemoved(container);
  const auto slot = byContainer_.find(container.Key());
  // A container without a record ends here: its instances stay registered and it keeps its parent.
  if (slot == byContainer_.end()) return;
  // The record is brought up to date, and the parts are kept, while the container still hangs in
  // the layout and its entry exists.
  UpdateRecord(*slot->second);
  const auto* component = container.Get<ComponentInstance>();
  if (component && component->DetailOf) KeepPartsOf(*component->Scenery());
  // Taken out before the erasing, which ends the life of the entry. The list entry goes first,
  // because the slot in the map leads to it.
  const Placed placed = std::move(*slot->second);
  components_.erase(slot->second);
  byContainer_.erase(slot);
  removed_[instanceId] = placed.record;
  const auto* member = container.Get<GroupedComponent>();
  // -1 stands for a component that was in no group, which is also what GetRemovedGroup answers for
  // an unknown id.
  removedGroups_[instanceId] = member ? member->GroupedIndex() : -1;
  if (placed.countedFile) RemoveFromLoadedFilesDict(*placed.countedFile);

  // If the container lies within another scenery, the parts at and below it are noted under that
  // scenery's id. This has to happen before the container loses its parent.
  if (const SceneryAssembly* around = SceneryAssembly::Around(container);
      around && around != container.Get<SceneryAssembly>())
    for (const ComponentInstance* part : DisassembledInstances(around->InstanceId()))
      if (part->Owner().IsSelfOrBelow(&container))
        removedParts_[around->InstanceId()][part->InstanceId()] = part->FullPath();
  // Inactive instances count too. An id is freed only if it is registered for this very instance,
  // since another one may hold it.
  for (const ComponentInstance* instance : container.GetAllBelow<ComponentInstance>(Reach::InactiveToo))
    if (GetComponentForInstance(instance->InstanceId()) == instance) instances_.erase(instance->InstanceId());
  // Remembered now, because the next line cuts the tie and the parent may have to be destroyed
  // below.
  SceneObject* parent = container.Parent();
  container.SetParent(nullptr);
  if (sceneryInstances_.erase(instanceId) > 0) {
    // The scenery's parts that had been taken apart are noted with their paths; one that bears the
    // scenery's own id isn't a part of its own.
    for (const ComponentInstance* part : DisassembledInstances(instanceId))
      if (part->InstanceId() != instanceId) removedParts_[instanceId][part->InstanceId()] = part->FullPath();
    disassembledSceneryInstances_.erase(instanceId);
    loadedSceneryChangedSinceDisplay_ = true;
    if (parent && parent->ChildCount() == 0 && parent->Parent() == &DefaultStation())  // made by AddFixedAssembly
      engine::World::Get().Destroy(parent);
  }
  // Comes last, so that whoever is told finds the tables already without the component.
  LayoutState::Instance().ComponentRemoved(instanceId);
}

ComponentManager::Record ComponentManager::GetRemovedLayoutData(int instanceId) const {
  const auto found = removed_.find(instanceId);
  return found == removed_.end() ? nullptr : found->second;
}

int ComponentManager::GetRemovedGroup(int instanceId) const {
  const auto found = removedGroups_.find(instanceId);
  return found == removedGroups_.end() ? -1 : found->second;
}

std::map<int, std::string> ComponentManager::GetRemovedSceneryParts(int sceneryId) const {
  const auto found = removedParts_.find(sceneryId);
  return found == removedParts_.end() ? std::map<int, std::string>() : found->second;
}

void ComponentManager::AddComponent(int instanceId, ComponentInstance& instance) {
  // The first living instance keeps the id, and later ones are ignored without an event. An entry
  // whose object is gone counts as free.
  if (GetComponentForInstance(instanceId)) return;
  instances_[instanceId] = &instance;
  RaiseNextId(instanceId);
  NewComponentInstanceAdded(instanceId);
}

// Gives the instance a fresh id, but unlike AddComponent doesn't raise NewComponentInstanceAdded.
int ComponentManager::AssignComponentInstance(ComponentInstance& instance) {
  const int id = ReserveInstanceId();
  instances_[id] = &instance;
  return id;
}

int ComponentManager::ReserveInstanceId() {
  const int id = nextInstanceID_;
  RaiseNextId(id);
  return id;
}

void ComponentManager::RaiseNextId(int usedId) {
  // The counter only rises: after id 7 the next is at least 8, and a lower id changes nothing. The
  // largest int is left out, because adding 1 would overflow.
  if (usedId < std::numeric_limits<int>::max()) nextInstanceID_ = std::max(nextInstanceID_, usedId + 1);
}

void ComponentManager::AddDisassembledScenery(int sceneryId, ComponentInstance& part) {
  std::vector<engine::Ref<ComponentInstance>>& parts = disassembledSceneryInstances_[sceneryId];
  // A part is listed once, however often it is reported.
  if (std::find(parts.begin(), parts.end(), &part) == parts.end()) parts.emplace_back(&part);
}

void ComponentManager::NotifyComponentInstanceIsTrackingStateChanged(ComponentInstance& instance, bool isTracking) {
  ComponentInstanceIsTrackingStateChanged(&instance, isTracking);
}

// Forgets the entries without destroying any scene object, and lets the ids start at 0 again.
void ComponentManager::Clear() {
  instances_.clear();
  components_.clear();
  byContainer_.clear();
  stations_.clear();
  loadedFiles_.clear();
  recentFiles_.clear();
  initialComponentStates_.clear();
  unplaced_.clear();
  removed_.clear();
  removedGroups_.clear();
  removedParts_.clear();
  baseParts_.clear();
  stored_.reset();
  nextInstanceID_ = 0;
}

// Files in use ------------------------------------------------------------------------------------

void ComponentManager::AddToLoadedFilesDict(const std::shared_ptr<CADFile>& file) {
  for (LoadedFile& loaded : loadedFiles_) {
    // Files are compared by Equals and not by address, so two objects for the same model share one
    // count.
    if (!loaded.file->Equals(file.get())) continue;
    ++loaded.count;
    return;
  }
  loadedFiles_.push_back({file, 1});
}

void ComponentManager::RemoveFromLoadedFilesDict(const CADFile& file) {
  const auto found = std::find_if(loadedFiles_.begin(), loadedFiles_.end(),
                                  [&](const LoadedFile& loaded) { return loaded.file->Equals(&file); });
  // The file leaves the list with its last user; one that isn't listed is ignored.
  if (found != loadedFiles_.end() && --found->count == 0) loadedFiles_.erase(found);
}

void ComponentManager::AddToRecentFiles(const std::shared_ptr<CADFile>& file) {
  // A file used again moves to the front instead of appearing twice. As one file is added at a
  // time, dropping the last is enough to keep the limit.
  std::erase_if(recentFiles_, [&](const std::shared_ptr<CADFile>& recent) { return recent->Equals(file.get()); });
  recentFiles_.insert(recentFiles_.begin(), file);
  if (recentFiles_.size() > RECENTS_MAX_COUNT) recentFiles_.pop_back();
}

CADFiles ComponentManager::LoadedFiles() const {
  CADFiles files;
  for (const LoadedFile& loaded : loadedFiles_) files.push_back(loaded.file);
  return files;
}

CADFiles ComponentManager::LoadedSceneryFiles() {
  // Asking for the list counts as displaying it, so the mark for changes is cleared here.
  loadedSceneryChangedSinceDisplay_ = false;
  CADFiles files;
  for (const auto& [id, scenery] : sceneryInstances_)
    if (scenery) files.push_back(scenery->CadFile);
  return files;
}

bool ComponentManager::IsSceneryAlreadyLoaded(engine::Guid modelId) {
  const CADFiles files = LoadedSceneryFiles();
  return std::any_of(files.begin(), files.end(), [&](const auto& file) { return file->Id == modelId; });
}

// Looking up --------------------------------------------------------------------------------------

ComponentInstance* ComponentManager::GetComponentForInstance(int instanceId) const {
  const auto found = instances_.find(instanceId);
  return found == instances_.end() ? nullptr : found->second.Get();
}

SceneryAssembly* ComponentManager::FindScenery(int instanceId) const {
  const auto found = sceneryInstances_.find(instanceId);
  return found == sceneryInstances_.end() ? nullptr : found->second.Get();
}

// Logs a warning when nothing is found; FindScenery is the quiet way to ask.
SceneryAssembly* ComponentManager::GetSceneryForInstance(int instanceId) const {
  SceneryAssembly* scenery = FindScenery(instanceId);
  if (!scenery) Log::Warning("Could not find a scenery for instance ID: {}", instanceId);
  return scenery;
}

MeshNodeViewModel* ComponentManager::GetMeshNodeForInstance(int instanceId) const {
  const LayoutModelInstance* instance = GetComponentForInstance(instanceId);
  // A component takes precedence over a scenery with the same id.
  if (!instance) instance = FindScenery(instanceId);
  if (instance) return instance->Owner().GetBelow<MeshNodeViewModel>(Reach::InactiveToo);
  Log::Warning("Could not find a component/scenery for instance ID: {}", instanceId);
  return nullptr;
}

bool ComponentManager::HasInstance(int instanceId) const {
  return GetComponentForInstance(instanceId) || HasSceneryInstance(instanceId);
}

bool ComponentManager::HasSceneryInstance(int instanceId) const {
  return FindScenery(instanceId) != nullptr;
}

int ComponentManager::GetInstanceForGameObject(const SceneObject& object) const {
  const auto* component = object.Get<ComponentInstance>();
  // The id counts only if it is registered for this very object. One that merely carries the same
  // id gets kNoId, unless its scenery is registered.
  if (component && GetComponentForInstance(component->InstanceId()) == component) return component->InstanceId();
  const auto* scenery = object.Get<SceneryAssembly>();
  if (scenery && FindScenery(scenery->InstanceId()) == scenery) return scenery->InstanceId();
  return LayoutModelInstance::kNoId;
}

SceneObject* ComponentManager::GetGameObjectForLayoutComponent(const LayoutComponent& record) const {
  const ComponentInstance* likely = GetComponentForInstance(record.InstanceID);
  // Tries the quick way by id first, but accepts it only if that container holds this same record.
  // Otherwise the list is searched, comparing addresses and not contents.
  if (likely && GetLayoutData(likely->Owner()).get() == &record) return &likely->Owner();
  for (const Placed& placed : components_)
    if (placed.record.get() == &record) return placed.container;
  return nullptr;
}

// Knows only the container itself; an object below it gives null.
ComponentManager::Record ComponentManager::GetLayoutData(const SceneObject& container) const {
  const auto found = byContainer_.find(container.Key());
  return found == byContainer_.end() ? nullptr : found->second->record;
}

ComponentManager::Record ComponentManager::GetLayoutDataById(int instanceId) const {
  const ComponentInstance* instance = GetComponentForInstance(instanceId);
  return instance ? GetLayoutData(instance->Owner()) : nullptr;
}

std::vector<ComponentInstance*> ComponentManager::GetComponentInstances() const {
  std::vector<ComponentInstance*> all;
  for (const auto& [id, instance] : instances_)
    if (instance) all.push_back(instance);
  return all;
}

std::vector<ComponentInstance*> ComponentManager::GetMatchingComponentInstances(
    const ComponentInstance& instance) const {
  // Without a file there is nothing to compare, so nothing matches.
  if (!instance.CADFile()) return {};
  std::vector<ComponentInstance*> matching = GetComponentInstances();
  std::erase_if(matching, [&](const ComponentInstance* other) {
    // Leaves out the instance itself, those with an alternative model, and those of another file.
    return other == &instance || other->AlternativeComponentModel() ||
           !instance.CADFile()->Equals(other->CADFile().get());
  });
  return matching;
}

std::vector<ComponentInstance*> ComponentManager::DisassembledInstances(int sceneryId) const {
  const auto found = disassembledSceneryInstances_.find(sceneryId);
  return found == disassembledSceneryInstances_.end() ? std::vector<ComponentInstance*>()
                                                      : engine::Living(found->second);
}

// Parts with the id 0 are passed over. HasComponentMoved finishes a running animation, so asking
// this may put parts at their targets, up to the first that has moved.
bool ComponentManager::HasRootModelDisassemblyOccurred() const {
  const std::vector<ComponentInstance*> parts = GetBaseDisassembledSceneryInstances();
  return std::any_of(parts.begin(), parts.end(),
                     [](ComponentInstance* part) { return part->InstanceId() != 0 && part->HasComponentMoved(); });
}

SceneObject& ComponentManager::GetStation(std::string_view name) {
  if (name.empty()) name = DEFAULT_STATION;
  engine::Ref<SceneObject>& station = stations_[std::string(name)];
  // A station is made when it is first asked for, and again if its object has gone, so the
  // reference returned is always to an existing one.
  if (!station) station = engine::World::Get().Create(std::string(name), &Owner());
  return *station;
}

}  // namespace brindlow
