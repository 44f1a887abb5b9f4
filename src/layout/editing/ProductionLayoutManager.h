#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "layout/editing/ModelLoadQueue.h"
#include "layoutmodel/LayoutState.h"
#include "layoutmodel/package/LayoutComponent.h"
#include "layoutmodel/package/LayoutPackage.h"
#include "model/ILoadManager.h"
#include "shell/UnsavedWork.h"
#include "web/records/CADFile.h"

namespace engine {
class Template;
}

namespace brindlow {

// The File of the experience record for a layout that a session has just started, and that has no package yet.
inline constexpr const char* kMissingExperienceFile = "missingexp";

class ComponentManager;
class ComponentInstance;
class InteractionMenuLayoutManager;
class LayoutBehaviour;
class LoadProductionLayoutFile;
class MeshNodeViewModel;
struct PackageResult;
struct SaveExperienceResponse;

// Opens the chosen layout or design review around the model that the viewer has loaded. All further models go through
// its load queue. It also saves the layout, and resets it to how it was opened.
class ProductionLayoutManager : public engine::Component {
  RECORD(ProductionLayoutManager);

 public:
  using Requires = engine::Companions<ModelLoadQueue>;
  static constexpr int kOrder = -200;  // after the registry, before the menu and the controller
  static constexpr auto XML_FILENAME_FACTORY_LAYOUT = LayoutPackage::XML_FILENAME_FACTORY_LAYOUT;
  static constexpr auto XML_FILENAME_DESIGN_REVIEW = LayoutPackage::XML_FILENAME_DESIGN_REVIEW;
  static inline engine::Ref<ProductionLayoutManager> Instance;

  using Record = std::shared_ptr<LayoutComponent>;
  using OnPlaced = ModelLoadQueue::OnPlaced;
  using OnSaved = std::function<void(bool wasSaved)>;

  using LoadData = ModelLoadQueue::LoadData;

  engine::Event<int> ComponentLoaded;  // its instance id; not for scenery
  engine::Event<const LoadData&, const LoadManagerResult&> ModelPlaced;
  engine::Event<const LoadData&, const std::string&> ModelFailed;  // with an error message for the user
  engine::Callback<> LayoutUnloadAction;                           // before the layout is left

  // Opening (ProductionLayoutManager.cpp) ---------------------------------------------------------------
  bool HasLayoutLoaded() const { return LayoutState::Instance().IsLoaded(); }  // stays false after a failure
  bool IsOpening() const { return isOpening_; }
  // Somebody outside the session has saved a newer version, on which its edits don't fit. Only the base model is shown
  // until the presenter saves.
  bool IsWaitingForSave() const { return isWaitingForSave_; }
  bool IsAuthoring() const { return LayoutState::Instance().IsAuthoring; }  // no layout experience was chosen
  void SetIsAuthoring(bool isOn) { LayoutState::Instance().IsAuthoring = isOn; }
  bool IsDesignReview() const { return designReview_; }
  bool CanSplitComponents() const { return LayoutState::Instance().CanSplitComponents; }
  float LayoutScale() const { return layoutScale_; }  // of the base model; 0 until it is the scenery
  engine::SceneObject* RootModel() const { return rootModel_; }
  // In the world, unless the layout is a table top. Not 0 if the user stands at the base model's own height 0 instead.
  float FloorHeight() const { return floorHeight_; }
  void UnloadProductionLayout(const std::function<void()>& onComplete);
  // The top node of the model whose id and name an instance path such as "12:Frame:Bolt:" begins with. The base model's
  // for a path that doesn't begin with an id.
  MeshNodeViewModel* FindLayoutComponent(const std::string& id) const;

  // Loading, see ModelLoadQueue ---------------------------------------------------------------------------
  // From a request until all are placed or have failed. Gestures are off meanwhile.
  bool IsLoading() const { return loads_ && !loads_->IsEmpty(); }
  void LoadModel(LoadData data);
  // Loads the model of a stored record. Until the model is there, or if it can't be loaded, the record is saved
  // unchanged.
  void LoadStoredComponent(Record record, OnPlaced onCompleted = nullptr);
  void LoadUngroupSubModel(const std::string& binFileFolder, const std::string& binFileName, int instanceId,
                           OnPlaced onLoadCompleteAction);
  void CancelLoad(int instanceId) { loads_->Cancel(instanceId); }
  bool PlaceLoadedModel(const LoadData& data, const LoadManagerResult& result);  // false: the instance id is in use
  void PlaceBeforeUser(ComponentInstance& component) const;                      // and publishes its pose
  // Splits off the parts of a scenery that were not there before, and puts them in their stored places. To be called
  // when a detail has been loaded into it.
  void PlaceWaitingParts(int sceneryId);

  // Placing what needs no model file (ProductionLayoutManagerPlacing.cpp) -----------------------------
  void LoadPosedModel(const std::shared_ptr<CADFile>& file, int instanceId, bool isOwner, const OnPlaced& onCompleted);
  void LoadPosedModel(const std::shared_ptr<CADFile>& file, std::shared_ptr<LayoutComponentPoseable> poseable,
                      int instanceId, bool isOwner, const OnPlaced& onCompleted);
  // A placeholder for a model that another user added and this one can't find.
  void LoadMissingModel(const std::shared_ptr<CADFile>& file, int instanceId, bool isComponent, bool isOwner,
                        const OnPlaced& onCompleted = nullptr);
  void LoadCintooProject(const CADFile& file);

  // Scans (ProductionLayoutManagerScans.cpp) -----------------------------------------------------------
  // The anchor is registered at once, and its points follow or `onFailed` is called.
  engine::SceneObject* LoadPointCloud(const std::shared_ptr<CADFile>& file, int instanceId, uint32_t readOneInEvery,
                                      std::function<void()> onFailed = nullptr);
  engine::SceneObject* LoadPointCloud(const std::shared_ptr<CADFile>& file, int instanceId,
                                      std::shared_ptr<LayoutComponentPointCloud> record,
                                      std::function<void()> onFailed = nullptr);

  // Saving (ProductionLayoutManagerSaving.cpp) --------------------------------------------------------
  const std::optional<LayoutSaveInfo>& LastLayoutSaveInfo() const { return LayoutState::Instance().LastLayoutSaveInfo; }
  bool IsSavingToLeave() const { return exitSaves_ > 0; }  // an edit made now would be lost
  // With `isLayoutExit` nothing can be edited until the save has ended. `onComplete` may be empty.
  void SaveCurrentExperience(bool isLayoutExit, OnSaved onComplete, bool showUI);
  // Asks for the name first; with `forceSave` that can't be cancelled.
  void SaveAsNewExperience(bool isLayoutExit, OnSaved onComplete, bool showUI, bool forceSave,
                           std::function<void()> onCancel);
  // Also keeps what is still undecided, such as a recording under review. The caller tells of a failure.
  engine::Task<SaveOutcome> SaveToLeave(UnsavedWork::SaveAs saveAs);
  void StoreLayoutSavedInfo(const std::string& layoutName, engine::Guid layoutID, engine::DateTime timeSaved,
                            bool hasBeenSaved, bool isHost, bool isDateMissing = false);
  // `isDateMissing`: LayoutState::StoredDate is still that of the version before.
  void NetworkSendUpdatedLayoutSaveInfo(const LayoutSaveInfo& info, bool isDateMissing = false) const;

  // Undoing all (ProductionLayoutManagerReset.cpp) ----------------------------------------------------
  engine::Task<> ResetToInitialComponentStates();  // ends when the deleted components are back
  // To where the undo records have it, or else the layout. A new one without a record stays, and so does everything
  // that has none since all was undone.
  void ReturnToRecordedPlace(ComponentInstance& component);

  // No caller yet.
  LayoutSourceType LayoutSource() const { return LayoutState::Instance().Source; }

 protected:
  void OnWake() override;
  void OnStart() override;
  void OnDestroy() override;

 private:
  struct SaveOrder {
    std::optional<std::string> newName;  // none: over the open layout
    bool isLayoutExit = false;
    bool showUI = true;
    bool tellsOfFailure = true;
    std::function<void(const SaveOutcome&)> onComplete;  // may be empty
  };

  engine::Routine OpenForAuthoring();
  engine::Routine OpenStoredLayout();
  engine::Task<PackageResult> FetchPackage(std::shared_ptr<LoadProductionLayoutFile>& package);
  engine::Task<> AwaitNextVersion(LayoutSaveInfo shared);
  engine::Routine CompareWithPresenters(engine::DateTime own, engine::DateTime presenters);
  void TellWhichIsOpen();
  void ChooseKind();
  void FailToOpen(const std::string& error);
  engine::SceneObject& AddBaseScenery(engine::Quat rotation);
  engine::Task<bool> StandBaseModelOnFloor();  // false: the layout is being left
  void ArrangeBaseModel();
  engine::Task<> PlaceComponents(LayoutComponents components);
  void FinishLoading();
  void ReportUnplacedComponents() const;
  void UpdateGestures();

  void OnLoadFailed(const LoadData& data, const std::string& reason);
  void FinishLoads();

  bool IsScenery(const LoadData& data) const;
  void PlaceComponent(const LoadData& data, const LoadManagerResult& result);
  void PlaceScenery(const LoadData& data, const LoadManagerResult& result);
  void PlaceStoredParts(int sceneryId);  // of a scenery that has just been placed
  void PlaceSceneryParts(int sceneryId, const std::vector<DisassembledSceneryStruct>& parts);
  engine::Vec3 PlaceInFrontOfUser(float diameter) const;
  engine::Vec3 PlaceBelowFloor() const;

  void Save(SaveOrder order);
  void PrepareForLayoutSave();
  SaveOutcome SaveCompleted(const SaveExperienceResponse& response, const SaveOrder& order);
  static void RenameCurrentExperience(const LayoutSaveInfo& info);
  engine::Routine AskAboutNewerLayout(engine::DateTime saved, SaveOrder order);

  void ResetLock(LayoutComponent& record, const LayoutComponent* initial);
  void ResetPose(ComponentInstance& component, const LayoutComponent& initial);
  engine::Pose InitialPose(const ComponentInstance& component, const LayoutComponent& initial) const;
  static void ResetFigure(LayoutComponent& record, const LayoutComponent& initial);
  void DissolveGroups();
  using StoredParts = std::map<int, std::vector<DisassembledSceneryStruct>>;  // by scenery
  StoredParts InitialParts() const;
  static engine::Pose InitialPartPose(const ComponentInstance& part, const StoredParts& stored);
  void ResetSceneryParts();

  engine::Ref<ComponentManager> registry_;
  engine::Ref<LayoutBehaviour> layoutBehaviour_;
  engine::Ref<InteractionMenuLayoutManager> layoutMenuManager_;
  std::shared_ptr<engine::Template> missingComponent_;

  engine::Ref<ModelLoadQueue> loads_;
  engine::RoutineHandle comparison_;  // of the open copy with the presenter's
  engine::Ref<engine::SceneObject> rootModel_;
  float layoutScale_ = 0;
  float floorHeight_ = 0;
  bool designReview_ = false;
  bool saveAsNewDuringLoad_ = false;  // the layout has got another name: what is placed later is New too
  bool isOpening_ = true;
  bool isWaitingForSave_ = false;
  int exitSaves_ = 0;  // running saves with isLayoutExit
  bool holdsGesturesOff_ = false;
};

}  // namespace brindlow
