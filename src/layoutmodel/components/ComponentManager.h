#pragma once

#include <list>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "layoutmodel/package/LayoutComponent.h"
#include "web/records/CADFile.h"

namespace brindlow {

class ComponentInstance;
class ILayoutContent;
class MeshNodeViewModel;
class PathAnalysisDefinition;
class SceneryAssembly;
struct Layout;
struct LayoutPackage;

// The registry of a layout's components, sceneries and their records, by instance id. Its object is the layout root.
// Poses in records are relative to that root, so the table top does not change them. It also updates the
// navigation mesh and the product structures. Main thread.
class ComponentManager : public engine::Component {
  RECORD(ComponentManager);

 public:
  static constexpr int kOrder = -300;
  static constexpr std::string_view DEFAULT_STATION = "<default>";
  static constexpr size_t RECENTS_MAX_COUNT = 18;
  using Record = std::shared_ptr<LayoutComponent>;

  static inline engine::Ref<ComponentManager> Instance;

  engine::Event<int> NewComponentInstanceAdded;
  engine::Event<ComponentInstance*, bool> ComponentInstanceIsTrackingStateChanged;

  // Adding and removing -------------------------------------------------------------------------------
  // Puts a loaded model where its record says and registers it. An id that is already in use is refused, with an error
  // in the log. `isRepositioned` publishes the pose.
  void Add(engine::SceneObject& meshContainer, std::shared_ptr<CADFile> file, Record record, int instanceId,
           bool isRepositioned);
  // Registers a scenery at the scenery offset. With `storeLayout` it is saved, under `sceneryLayout` or a new record.
  void AddFixedAssembly(std::shared_ptr<CADFile> file, int instanceId, engine::SceneObject& meshContainer,
                        bool storeLayout, Record sceneryLayout = nullptr);
  // Unregisters and detaches the container; the caller destroys it. Does nothing for a container without a record.
  void Remove(int instanceId, engine::SceneObject& container);
  // The record of a removed model as it was at the removal, for restoring the model. None once the id is in use again.
  Record GetRemovedLayoutData(int instanceId) const;
  int GetRemovedGroup(int instanceId) const;  // the group that it was in; -1: none
  // The full paths, by instance id, of all parts that were split off this scenery when it, or the detail that they
  // belong to, was last removed. Undo records name them by these ids, also those that its record leaves out because
  // they had not moved.
  std::map<int, std::string> GetRemovedSceneryParts(int sceneryId) const;
  // The stored entries of a scenery's parts. Those of a detail that was taken out are what a save would have written
  // then.
  std::vector<DisassembledSceneryStruct> StoredParts(int sceneryId) const;

  void AddComponent(int instanceId, ComponentInstance& instance);  // does nothing if the id is in use
  int AssignComponentInstance(ComponentInstance& instance);        // under a new id
  void AddDisassembledScenery(int sceneryId, ComponentInstance& part);
  void NotifyComponentInstanceIsTrackingStateChanged(ComponentInstance& instance, bool isTracking);
  void Clear();  // sceneries, their split-off parts and the station objects stay

  int CurrentInstanceId() const { return nextInstanceID_; }                    // the next free one
  int ReserveInstanceId();                                                     // for a model that has yet to load
  void SetCurrentInstanceId(int instanceId) { nextInstanceID_ = instanceId; }  // others have given out ids, too

  // Looking up --------------------------------------------------------------------------------------
  ComponentInstance* GetComponentForInstance(int instanceId) const;
  SceneryAssembly* GetSceneryForInstance(int instanceId) const;     // logs a warning when there is none
  MeshNodeViewModel* GetMeshNodeForInstance(int instanceId) const;  // this too
  bool HasInstance(int instanceId) const;
  bool HasSceneryInstance(int instanceId) const;
  int GetInstanceForGameObject(const engine::SceneObject& object) const;  // -1: not registered
  Record GetLayoutData(const engine::SceneObject& container) const;
  Record GetLayoutDataById(int instanceId) const;
  std::vector<ComponentInstance*> GetComponentInstances() const;  // by id
  // The other components of the same model, without swap alternatives.
  std::vector<ComponentInstance*> GetMatchingComponentInstances(const ComponentInstance& instance) const;
  std::vector<ComponentInstance*> GetBaseDisassembledSceneryInstances() const { return DisassembledInstances(0); }
  bool HasRootModelDisassemblyOccurred() const;

  CADFiles LoadedFiles() const;
  CADFiles RecentFiles() const { return recentFiles_; }  // newest first
  CADFiles LoadedSceneryFiles();
  bool IsSceneryAlreadyLoaded(engine::Guid modelId);

  engine::SceneObject* FirstScenery() const { return firstScenery_; }
  engine::Vec3 SceneryOffset() const { return sceneryOffset_; }
  void SetSceneryOffset(engine::Vec3 offset) { sceneryOffset_ = offset; }
  float FloorLevel() const { return Owner().LocalPosition().y; }
  float WorldScale() const { return Owner().LocalScale().x; }
  engine::SceneObject& GetStation(std::string_view name);  // made on first use
  engine::SceneObject& DefaultStation() { return GetStation(DEFAULT_STATION); }

  // The layout as it was loaded (ComponentManagerSaving.cpp) -----------------------------------------------------
  // To be called once the package is read, before anything is placed. Gives each of its records a usable InstanceID and
  // reserves those. From now on a save writes back whatever is not placed, because it is still loading or could not be
  // loaded: components, split-off parts, and entries that no ILayoutContent owns.
  void KeepStoredLayout(const LayoutPackage& package);
  const LayoutPackage* StoredLayout() const { return stored_.get(); }  // none before that
  // A save writes this record unchanged until its InstanceID is placed or dropped.
  void KeepUnplacedComponent(Record record);
  void DropUnplacedComponent(int instanceId) { unplaced_.erase(instanceId); }  // the user has deleted it
  const std::map<int, Record>& UnplacedComponents() const { return unplaced_; }

  void AddInitialComponentState(int instanceId, const LayoutComponent& record);  // keeps a copy, as Unchanged
  const std::map<int, Record>& GetInitialComponentStates() const { return initialComponentStates_; }
  // The positions that were derived from a record's GlobalPosition.
  const std::map<int, std::string>& CalculatedComponentPositions() const { return calculatedComponentPositions_; }

  void AddContent(ILayoutContent* content);  // until its end; it reads the stored layout as soon as there is one
  std::vector<engine::Ref<ILayoutContent>> Contents() const;

  // The layout as it is now (ComponentManagerSaving.cpp) ---------------------------------------------------------
  // Everything to be saved, as a copy that a worker may write.
  LayoutPackage GetUpdatedLayout();
  // Formats the poses and allocates ahead, in slices, so that GetUpdatedLayout has little left to do in its one frame.
  engine::Task<> PreparePoseTexts(engine::TimeSlice slice);
  LayoutComponents GetUpdatedLayoutComponents();  // the placed models' own records, brought up to date
  std::vector<DisassembledSceneryStruct> GetBaseDisassembledSceneryParts();
  std::optional<std::vector<std::shared_ptr<PathAnalysisDefinition>>> GetPathAnalysisDefinitions();
  void SetSaveAsNewComponentStatus();

  // No caller yet.
  engine::SceneObject* GetGameObjectForLayoutComponent(const LayoutComponent& record) const;
  // Since the last call of LoadedSceneryFiles or IsSceneryAlreadyLoaded.
  bool SceneryCollectionChanged() const { return loadedSceneryChangedSinceDisplay_; }

 protected:
  void OnWake() override { Instance = this; }

 private:
  // The cached texts of a pose, valid until the model moves.
  struct PoseTexts {
    engine::Pose pose;
    std::string position, orientation;
    std::optional<engine::Vec3> globalPosition;
    std::string globalPositionText;
    Record comparedWith;  // the initial state that isInitial was computed against
    bool isInitial = false;
  };
  struct Placed {
    engine::Ref<engine::SceneObject> container;
    Record record;
    std::shared_ptr<CADFile> countedFile;
    std::optional<PoseTexts> texts;
    Record spare;  // allocated ahead, for the copy that the next save takes
  };
  struct LoadedFile {
    std::shared_ptr<CADFile> file;
    int count;
  };

  void RaiseNextId(int usedId);
  void AddScenery(engine::SceneObject& container, std::shared_ptr<CADFile> file, int instanceId);
  void Place(engine::SceneObject& container, const CADFile& file, LayoutComponent& record);
  engine::Vec3 PositionFromGlobal(engine::SceneObject& container, const CADFile& file, const LayoutComponent& record);
  void StoreRecord(engine::SceneObject& container, Record record, int instanceId, std::shared_ptr<CADFile> countedFile);
  void AddToLoadedFilesDict(const std::shared_ptr<CADFile>& file);
  void RemoveFromLoadedFilesDict(const CADFile& file);
  void AddToRecentFiles(const std::shared_ptr<CADFile>& file);
  SceneryAssembly* FindScenery(int instanceId) const;
  std::vector<ComponentInstance*> DisassembledInstances(int sceneryId) const;

  void AssignStoredIds(const LayoutPackage& package);
  void AssignStoredPartIds(Layout& layout);
  LayoutPackage UpdatedContents();
  const PoseTexts& CurrentTexts(Placed& placed, const Record& initial);
  Record InitialState(int instanceId) const;
  void UpdateRecord(Placed& placed);
  std::vector<DisassembledSceneryStruct> DisassembledParts(int sceneryId);
  void KeepPartsOf(const SceneryAssembly& scenery);

  std::map<int, engine::Ref<ComponentInstance>> instances_;
  std::map<int, engine::Ref<SceneryAssembly>> sceneryInstances_;
  std::list<Placed> components_;                                           // in the order of placing
  std::unordered_map<uint64_t, std::list<Placed>::iterator> byContainer_;  // by the object's key
  std::map<std::string, engine::Ref<engine::SceneObject>, std::less<>> stations_;
  std::vector<LoadedFile> loadedFiles_;
  CADFiles recentFiles_;
  std::map<int, std::string> calculatedComponentPositions_;
  std::map<int, std::vector<engine::Ref<ComponentInstance>>> disassembledSceneryInstances_;
  std::map<int, Record> initialComponentStates_, unplaced_, removed_;
  std::map<int, int> removedGroups_;
  std::map<int, std::map<int, std::string>> removedParts_;
  std::vector<DisassembledSceneryStruct> baseParts_;  // the stored entries of the base model
  std::shared_ptr<const LayoutPackage> stored_;
  std::vector<engine::Ref<ILayoutContent>> contents_;
  int nextInstanceID_ = 0;
  engine::Vec3 sceneryOffset_{0};
  bool loadedSceneryChangedSinceDisplay_ = true;
  engine::Ref<engine::SceneObject> firstScenery_;
};

using BaseComponentManager = ComponentManager;

ComponentInstance* FindComponent(int instanceId);  // in the open layout; none outside one
float BaseUnitScale();                             // metres in a unit of the base model; 1 without one

}  // namespace brindlow
