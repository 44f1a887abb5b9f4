// Opening and closing a layout.
#include "layout/editing/ProductionLayoutManager.h"

#include <charconv>

#include "browser/SelectModelViewModel.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/scene/Template.h"
#include "input/gestures/GesturesOff.h"
#include "input/locomotion/NavigationManager.h"
#include "input/player/FadeView.h"
#include "inspection/measuring/MeasurementBehaviour.h"
#include "inspection/structure/ProductStructurePanel.h"
#include "layout/editing/ISharedLayout.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layout/editing/menu/InteractionMenuLayoutManager.h"
#include "layout/editing/ungroup/UngroupManager.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/SceneryAssembly.h"
#include "layoutmodel/library/LibraryManager.h"
#include "layoutmodel/package/LoadProductionLayoutFile.h"
#include "layoutmodel/package/SaveExperienceManager.h"
#include "layoutmodel/undo/UndoManager.h"
#include "model/tree/AssemblyDictionary.h"
#include "model/tree/AssemblyManager.h"
#include "model/tree/MeshNodeViewModel.h"
#include "scenes/minimap/MinimapManager.h"
#include "scenes/transition/TransitionManager.h"
#include "scenes/waypoints/WaypointsManager.h"
#include "shell/ApplicationManager.h"
#include "shell/ExperienceState.h"
#include "shell/ISessionControl.h"
#include "shell/SessionState.h"
#include "shell/VectorExtensions.h"
#include "ui/messages/ErrorPanelViewModel.h"
#include "ui/messages/MessagePanelViewModel.h"
#include "ui/messages/ProgressPanelViewModel.h"
#include "web/LatestRecord.h"
#include "web/ModelRecords.h"
#include "web/Packages.h"
#include "web/PreferenceManager.h"

namespace brindlow {

using engine::Log;
using engine::SceneObject;
using engine::Vec3;

// Only missingComponent_ may be left unset; the other three are used without a check.
COMPONENT(ProductionLayoutManager, FIELD(registry_).Required(), FIELD(layoutBehaviour_).Required(),
          FIELD(layoutMenuManager_).Required(), FIELD(missingComponent_))

namespace {

// The base model is registered under this id, and FindLayoutComponent falls back to it for ids
// that don't start with a number.
constexpr int kBaseSceneryId = 0;
constexpr double kSliceMilliseconds = 2;

ApplicationManager& Hub() {
  return ApplicationManager::Instance();
}

std::string ProgressText(bool isDesignReview) {
  return isDesignReview ? "Processing Design Review Experience..." : "Processing Factory Layouts Experience...";
}

std::string Title(bool isDesignReview) {
  return isDesignReview ? "Design Review" : "Factory Layout";
}

// To the second, which is as exactly as a session tells it.
bool IsNewer(engine::DateTime stored, engine::DateTime shared) {
  // Both are cut down to whole seconds, not rounded: 10:00:05.9 is not newer than 10:00:05.1, but
  // 10:00:06.0 is newer than 10:00:05.9.
  return stored.UtcTicks() / engine::DateTime::kSecond > shared.UtcTicks() / engine::DateTime::kSecond;
}

// Of the layout that is being opened, as far as the platform can be asked.
engine::Task<bool> IsNewestVersion(engine::DateTime date) {
  // Read before the wait, during which another experience may become the current one.
  const engine::Guid id = ExperienceData::Experience->Id;
  const std::shared_ptr<CADFile> model = co_await ModelRecords::Instance().Refresh(ExperienceData::ModelId);
  const std::shared_ptr<Experience> listed = model ? model->GetExperienceByID(id) : nullptr;
  // No answer, or an experience that is not listed, gives false, so only a date that the platform
  // bears out counts as the newest.
  co_return listed && !IsNewer(listed->ModifiedDate, date);
}

// Once the rooms' cells have noticed which parts are near now.
engine::Routine UncoverView(std::unique_ptr<CoveredView>) {
  // The unnamed parameter belongs to the routine, so the view stays covered until these frames
  // have passed and the routine ends.
  constexpr int kFramesToNotice = 3;
  for (int frame = 0; frame < kFramesToNotice; ++frame) co_await engine::NextFrame();
}

void StartRoomTransition() {
  const MeshNodeViewModel* model = AssemblyManager::Instance().RootNode();
  if (model && TransitionManager::Instance && Hub().IsTransitionMode())
    TransitionManager::Instance->Initialise(model->RendererBounds(), model->Owner(), true);
}

}  // namespace

void ProductionLayoutManager::OnWake() {
  Instance = this;
  loads_ = Owner().Get<ModelLoadQueue>();
  loads_->Initialise(*this);
  loads_->Failed.Add(this, &ProductionLayoutManager::OnLoadFailed);
  loads_->Emptied.Add(this, &ProductionLayoutManager::FinishLoads);
  LayoutState::Instance().Reset();
  // Without a stored file there is nothing to fetch. OnStart chooses the way of opening by this.
  SetIsAuthoring(!ExperienceData::Experience || ExperienceData::Experience->File == kMissingExperienceFile);
  ExperienceState::Instance().SetIsLayoutOpen(true);
  Hub().SetIsEverythingLoaded(false);
  if (ProductStructurePanel::Instance) ProductStructurePanel::Instance->ShowModelListing();
  SessionState::Instance().PresenterChanged.Add(this, [this](bool) {
    if (HasLayoutLoaded()) TellWhichIsOpen();
  });
}

void ProductionLayoutManager::OnStart() {
  UpdateGestures();
  StartRoomTransition();
  // The hub may call this after the manager is gone; the reference is empty then, and nothing is
  // found.
  Hub().OnGetExternalComponent = [manager = engine::Ref(this)](const std::string& id) {
    return manager ? manager->FindLayoutComponent(id) : nullptr;
  };
  registry_->Clear();
  if (!AssemblyManager::Instance().RootNode()) return FailToOpen("There is no model to lay out.");
  StartRoutine(IsAuthoring() ? OpenForAuthoring() : OpenStoredLayout());
}

void ProductionLayoutManager::OnDestroy() {
  // Comes before the check below: each manager has to end the hold on gestures that it began, even
  // when another one has taken its place.
  if (std::exchange(holdsGesturesOff_, false)) GesturesOff::End();
  // The next manager may wake before this one is destroyed. The shared state below is then already
  // in its use and must not be reset.
  if (Instance && Instance != this) return;
  // Announced before anything is cleared, so that listeners can still look at the layout.
  LayoutState::Instance().Unloading();
  if (MeasurementBehaviour::Instance) MeasurementBehaviour::Instance->ForceClearAllRulers();
  UndoManager::Instance().UndoAllAction = nullptr;
  if (AssemblyDictionary::Instance) AssemblyDictionary::Instance->Clear();
  Hub().OnGetExternalComponent = nullptr;
  Hub().SetIsEverythingLoaded(false);
  LayoutState::Instance().Reset();
  ExperienceState::Instance().SetIsLayoutOpen(false);
  Instance = nullptr;
}

void ProductionLayoutManager::UnloadProductionLayout(const std::function<void()>& onComplete) {
  LayoutUnloadAction();
  if (onComplete) onComplete();
}

void ProductionLayoutManager::UpdateGestures() {
  // Waiting for the presenter's save has no time limit, so gestures stay on during it although the
  // layout is still opening. Loads and saves on leaving turn them off in any case.
  const bool areOff = (isOpening_ && !isWaitingForSave_) || IsLoading() || exitSaves_ > 0;
  // Acts only on a change, which keeps Begin and End paired: three calls in a row during a load
  // begin once, and the first one after it ends once.
  if (std::exchange(holdsGesturesOff_, areOff) != areOff) areOff ? GesturesOff::Begin() : GesturesOff::End();
}

// Loading ---------------------------------------------------------------------------------------------

void ProductionLayoutManager::LoadModel(LoadData data) {
  // FinishLoads takes back what follows here once the queue has emptied, so the request has to be
  // in the queue first.
  loads_->Add(std::move(data));
  LayoutState::Instance().SetIsLoading(true);
  UpdateGestures();
}

void ProductionLayoutManager::LoadStoredComponent(Record record, OnPlaced onCompleted) {
  // An earlier load under this id could otherwise still place its model.
  CancelLoad(record->InstanceID);
  // Kept as unplaced before the load starts, so that a failure leaves a record to save. It is a
  // clone, so changes to the record being loaded don't reach it.
  registry_->KeepUnplacedComponent(record->Clone());
  LoadModel({.instanceId = record->InstanceID,
             .isComponent = record->Type != LayoutComponent::ComponentType::Scenery,
             .onCompleted = std::move(onCompleted),
             .additiveExperiences = record->AdditiveExperiences,
             .savedLayoutComponent = record});
}

void ProductionLayoutManager::LoadUngroupSubModel(const std::string& binFileFolder, const std::string& binFileName,
                                                  int instanceId, OnPlaced onLoadCompleteAction) {
  // This record is made on the spot for the load: the folder and the name are what Load passes on
  // for an ungrouped part.
  const auto file = std::make_shared<CADFile>();
  file->Name = binFileName;
  file->Folder = binFileFolder;
  // A follower is not the owner, so a load that fails on their side is not passed on as a removal
  // for everybody.
  LoadModel({.file = file,
             .instanceId = instanceId,
             .isOwner = !SessionState::Instance().IsFollower(),
             .onCompleted = std::move(onLoadCompleteAction),
             .isUngroupLoad = true});
}

void ProductionLayoutManager::OnLoadFailed(const LoadData& data, const std::string& reason) {
  // Failures during opening are summed up by ReportUnplacedComponents instead of being shown one
  // by one. ModelFailed hears of the silent ones too.
  if (!isOpening_ && reason != ModelLoadQueue::kCancelled && !ExperienceState::Instance().IsGuideRunning())
    layoutMenuManager_->ShowError(data.file ? data.file->Name : data.savedLayoutComponent->Name, reason);
  ModelFailed(data, reason);
}

void ProductionLayoutManager::FinishLoads() {
  if (saveAsNewDuringLoad_) registry_->SetSaveAsNewComponentStatus();
  if (ExperienceState::Instance().IsTableTop() && TransitionManager::Instance)
    TransitionManager::Instance->DisableQuadTrees();
  if (MinimapManager::Instance) MinimapManager::Instance->UpdateMapRenderAfterTime(1);
  // During opening the queue may run empty while isOpening_ is still set; gestures then stay off
  // until FinishLoading.
  UpdateGestures();
  // An empty queue is not the end while models are still being looked up for the others' edits, as
  // these are yet to be queued.
  LayoutState::Instance().SetIsLoading(layoutBehaviour_->Remote().IsLookingUpModels());
}

// Opening ---------------------------------------------------------------------------------------------

engine::Routine ProductionLayoutManager::OpenForAuthoring() {
  LayoutState::Instance().CanSplitComponents = !PreferenceManager::Instance().PreventComponentSplit();
  const bool stands = co_await StandBaseModelOnFloor();
  // The base model was unloaded during the wait, so there is nothing left to lay out.
  if (!stands) co_return;
  if (SessionState::Instance().IsSharing()) {
    // The parent is the container that ArrangeBaseModel has just put the model under.
    ComponentInstance* instance = ComponentInstance::EnsureComponentInstance(*rootModel_, *rootModel_->Parent());
    instance->AssignInstanceId();
    instance->UpdateTransform();
  }
  co_await engine::EndOfFrame();  // the other components of the scene have started
  FinishLoading();
}

engine::Routine ProductionLayoutManager::OpenStoredLayout() {
  // Has to come first: the package and the texts of FetchPackage depend on the kind.
  ChooseKind();
  std::shared_ptr<LoadProductionLayoutFile> package;
  const PackageResult result = co_await FetchPackage(package);
  if (!result) co_return FailToOpen(result.Error);
  LayoutState::Instance().StoredDate = result.StoredDate;
  TellWhichIsOpen();
  if (!AssemblyManager::Instance().RootNode()) co_return;  // the layout is being left

  // FetchPackage may have arranged the model already while it waited for a save. A second time
  // would put it into another container under the same id.
  const bool stands = rootModel_ || co_await StandBaseModelOnFloor();
  if (!stands) co_return;
  // PlaceComponents loads only what the registry lists as unplaced, so the stored layout has to be
  // there before it runs.
  registry_->KeepStoredLayout(*package);
  co_await UngroupManager::Instance->LoadUngroupExperience(rootModel_->Parent(), AssemblyManager::Instance().CadFile());
  PlaceStoredParts(kBaseSceneryId);
  co_await PlaceComponents(package->ProductionLayout->Components);
  FinishLoading();
  // By now every load has ended, so what is still unplaced has failed or was cancelled.
  ReportUnplacedComponents();
}

// In a session the others' edits fit only the version that they were made on, which may have another name by now. The
// copy that was kept here may be older than that, and is all that there is while the platform doesn't answer.
engine::Task<PackageResult> ProductionLayoutManager::FetchPackage(std::shared_ptr<LoadProductionLayoutFile>& package) {
  // Each round fetches the layout and compares it with the version the presenter told of. Say they
  // told of 10:00. A package of 10:00 is taken at once. One of 10:05 is refused, and the next
  // round starts after a wait. If that brings 10:07, it differs from the refused one and counts as
  // theirs.
  for (std::optional<engine::DateTime> refused;;) {
    std::optional<LayoutSaveInfo> shared;
    // Only a follower has a version to match. For anybody else `shared` stays empty and the first
    // result is final.
    if (SessionState::Instance().IsFollower()) shared = co_await ISharedLayout::AskForVersion();
    if (shared) RenameCurrentExperience(*shared);
    package = std::make_shared<LoadProductionLayoutFile>(designReview_);
    const PackageRequest request{.ModelId = ExperienceData::ModelId,
                                 .Experience = ExperienceData::Experience,
                                 .ForceDownload = SessionState::Instance().IsInSession(),
                                 .Indicator = layoutMenuManager_->ProgressVM(),
                                 .Message = ProgressText(designReview_)};
    PackageResult result = co_await LoadPackage(package, request);
    if (!result || !shared || AreSameVersion(result.StoredDate, shared->LastModificationTime)) co_return result;
    // The one that came with the save waited for is the presenter's, whatever their clock says.
    const bool isTheirs = refused && *refused != result.StoredDate;
    const bool mustWait = !isTheirs && IsNewer(result.StoredDate, shared->LastModificationTime);
    // Reached with an older package, or with one that came after a wait. Either is accepted only
    // if the platform confirms that it has nothing newer; a package of 09:50 against a told 10:00
    // passes if 09:50 is what the platform lists.
    if (!mustWait && !co_await IsNewestVersion(result.StoredDate))
      co_return PackageResult{.Error =
                                  "The platform doesn't answer, and the others have a newer version of this layout."};
    if (!mustWait) co_return result;
    refused = result.StoredDate;
    co_await AwaitNextVersion(*shared);
  }
}

// The newer one may also be the presenter's, and about to be told.
engine::Task<> ProductionLayoutManager::AwaitNextVersion(LayoutSaveInfo shared) {
  constexpr double kSecondsToBeTold = 3;
  // Compared with the version known when the wait began. The id counts as well as the date,
  // because a save may create another experience.
  const auto isTold = [shared] {
    const ISharedLayout* session = ISharedLayout::Instance;
    const LayoutSaveInfo* told = session && session->Version() ? &*session->Version() : nullptr;
    return told &&
           (told->ExperienceID != shared.ExperienceID || told->LastModificationTime != shared.LastModificationTime);
  };
  const double deadline = engine::Clock::Now() + kSecondsToBeTold;
  // If the presenter's version is told within this time, the fetch is repeated without any
  // message.
  co_await engine::Until([=] { return isTold() || engine::Clock::Now() >= deadline; });
  if (isTold()) co_return;
  // The wait below may be long, so the user gets the base model to stand in meanwhile.
  if (!rootModel_) co_await StandBaseModelOnFloor();
  isWaitingForSave_ = true;
  UpdateGestures();
  MessagePanelViewModel& message = *layoutMenuManager_->MessageVM();
  message.ShowMessage(Title(designReview_),
                      "This layout was saved outside this session. You will see it once the presenter has saved.");
  co_await engine::Until(isTold);
  message.Close();
  isWaitingForSave_ = false;
  UpdateGestures();
}

// Everybody fetches a layout at the same time when it is chosen, and somebody may save it just then.
engine::Routine ProductionLayoutManager::CompareWithPresenters(engine::DateTime own, engine::DateTime presenters) {
  if (AreSameVersion(own, presenters)) co_return;
  const bool isNewest = co_await IsNewestVersion(own);
  // Own 10:05 against the presenter's 10:00 loads again, even if 10:05 is the newest. Own 10:00
  // against 10:05 loads again only if the platform lists something newer or doesn't answer. The
  // role is read after the wait, as it may have changed by then.
  if ((!isNewest || IsNewer(own, presenters)) && SessionState::Instance().IsFollower() && ISessionControl::Instance)
    ISessionControl::Instance->RepeatLoad();
}

// A save goes over this one. In a session its presenter tells, and the next one if they have left before they did.
void ProductionLayoutManager::TellWhichIsOpen() {
  const std::shared_ptr<Experience> experience = ExperienceData::Experience;
  if (!experience || IsAuthoring() || LastLayoutSaveInfo() || SessionState::Instance().IsFollower()) return;
  StoreLayoutSavedInfo(experience->Name, experience->Id, engine::DateTime::UtcNow(), false, true);
}

void ProductionLayoutManager::ChooseKind() {
  designReview_ = ExperienceData::Experience->Type == "DesignReview";
  if (MinimapManager::Instance) MinimapManager::Instance->SetMinimapAvailability(!designReview_);
  SaveExperienceManager::Instance->SetLoadedExperienceProperties(designReview_ ? ExperienceType::DesignReview
                                                                               : ExperienceType::Layout);
  layoutMenuManager_->ComponentVM()->SetCintooAddComponentToggleVisibilityState(false);
}

void ProductionLayoutManager::FailToOpen(const std::string& error) {
  // Opening is over although it failed. Left set, this would keep gestures off and load errors
  // hidden.
  isOpening_ = false;
  UpdateGestures();
  const auto chooseAnother = [layout = engine::Ref(this)] {  // a follower waits in the session for the presenter to
    if (layout && !SessionState::Instance().IsFollower()) Hub().ShowModelSelection();
  };
  layoutMenuManager_->ErrorVM()->ShowError(Title(designReview_), error, chooseAnother);
}

SceneObject& ProductionLayoutManager::AddBaseScenery(engine::Quat rotation) {
  const AssemblyManager& model = AssemblyManager::Instance();
  SceneObject* container = Owner().World().Create(model.Name());
  // The container takes on the model's rotation, so that the model itself can have a neutral pose
  // within it.
  container->SetLocalRotation(rotation);
  registry_->AddFixedAssembly(model.CadFile(), kBaseSceneryId, *container, false);
  return *container;
}

// The user may stand in the model, which is where the viewer has put it: nobody should see it jump.
engine::Task<bool> ProductionLayoutManager::StandBaseModelOnFloor() {
  auto covered = std::make_unique<CoveredView>();
  // The model may only move once the cover has closed.
  co_await engine::Seconds(CoveredView::kSeconds);
  // The model may be gone after the wait. Returning also drops the cover.
  if (!AssemblyManager::Instance().RootNode()) co_return false;
  ArrangeBaseModel();
  // The cover is handed on, so the caller can continue while the view is still covered.
  StartRoutine(UncoverView(std::move(covered)));
  co_return true;
}

// Centres it on the origin, with its lowest point on the layout's floor.
void ProductionLayoutManager::ArrangeBaseModel() {
  const MeshNodeViewModel& node = *AssemblyManager::Instance().RootNode();
  rootModel_ = &node.Owner();
  const engine::Quat rotation = rootModel_->Rotation();
  if (!engine::AreEqual(rootModel_->LocalPosition(), Vec3(0)))
    Log::Warning("Original Model Position: {}", VectorExtensions::ToFullString(rootModel_->LocalPosition()));

  // The x factor stands for all three axes, so the model has to be scaled evenly.
  layoutScale_ = rootModel_->LocalScale().x;
  const Vec3 centre = rotation * (layoutScale_ * node.CentreR());
  const Vec3 extents = rotation * (layoutScale_ * node.RendererBounds().Extents());
  // How far the model has to rise for its lowest point to be at zero. With its centre at (4, 3, 2)
  // and half a height of 5 it reaches down to -2, so height is 2 and the offset is (-4, 2, -2).
  // Turning the extents can make them negative, hence the abs.
  const float height = std::abs(extents.y) - centre.y;
  registry_->SetSceneryOffset({-centre.x, height, -centre.z});
  // With the height honoured, the floor goes down by as much as the model was raised: in the
  // example to -2, which puts the model back at its own height.
  floorHeight_ = ExperienceData::HonourHeightOffset ? -height : 0;
  registry_->Owner().SetLocalPosition({0, floorHeight_, 0});  // lowers what stands in the building with it
  rootModel_->SetParent(&AddBaseScenery(rotation), engine::KeepPose::Local);
  // The rotation is on the container now and would count twice if it stayed here. The scale
  // remains on the model.
  rootModel_->SetLocalPose(Vec3(0), engine::kNoRotation);

  if (NavigationManager::Instance) NavigationManager::Instance->ModifyMeshes(rootModel_, rootModel_);
  if (MinimapManager::Instance) MinimapManager::Instance->SetLayoutsSceneryRootSize(node, registry_->SceneryOffset());
}

engine::Task<> ProductionLayoutManager::PlaceComponents(LayoutComponents components) {
  // Show one progress bar for all components, instead of one for each.
  layoutMenuManager_->SetShowsLoadProgress(false);
  ProgressPanelViewModel& progress = *layoutMenuManager_->ProgressVM();
  std::function<void()> cancel;
  // In a session there is no cancelling, as this user would then lack components that the others
  // see.
  if (!SessionState::Instance().IsInSession()) cancel = [this] { loads_->CancelAll(); };
  // Without a cancel action for now; it is added below, when all loads are queued and CancelAll
  // can reach them.
  progress.ShowProgress(ProgressText(designReview_), nullptr, true);
  co_await engine::NextFrame();  // placing the base model has used up this one
  // The queue looks up files in the libraries, so their data has to be there before the first
  // request.
  co_await engine::Until([] { return LibraryManager::Instance->LibraryDataSet(); });

  engine::TimeSlice slice(kSliceMilliseconds);
  for (const Record& stored : components) {
    // Kept for every component, whether it gets loaded or not, so that undoing everything has a
    // state to return to.
    registry_->AddInitialComponentState(stored->InstanceID, *stored);
    const Record record = stored->Clone();  // a save writes the stored one until this is placed
    record->Status = LayoutComponent::ComponentStatus::Unchanged;
    // Queueing may take several frames, and a component that has left the unplaced ones by then
    // must not be loaded again.
    if (registry_->UnplacedComponents().contains(record->InstanceID))
      LoadModel({.instanceId = record->InstanceID,
                 .isComponent = record->Type != LayoutComponent::ComponentType::Scenery,
                 .additiveExperiences = record->AdditiveExperiences,
                 .savedLayoutComponent = record});
    co_await slice;
  }

  progress.ShowProgress(ProgressText(designReview_), std::move(cancel), true);
  while (IsLoading()) {
    const auto open = static_cast<float>(loads_->Count());
    // With 10 components and 4 open loads this gives 0.6. Loads from elsewhere can raise the open
    // ones above the stored ones: 12 open of 10 would give less than zero without the max, and
    // gives 0 with it.
    progress.SetProgress(1 - open / std::max(open, static_cast<float>(components.size())), true);
    co_await engine::NextFrame();
  }
  layoutMenuManager_->SetShowsLoadProgress(true);
}

void ProductionLayoutManager::FinishLoading() {
  // FinishLoads does this too, but a layout with nothing to load never empties the queue.
  if (saveAsNewDuringLoad_) registry_->SetSaveAsNewComponentStatus();
  UndoManager::Instance().UndoAllAction = [this] { return ResetToInitialComponentStates(); };
  // UpdateGestures reads this. From now on OnLoadFailed also shows errors as they happen.
  isOpening_ = false;
  UpdateGestures();
  layoutMenuManager_->ProgressVM()->SetProgress(1);
  if (MinimapManager::Instance) MinimapManager::Instance->UpdateMapRenderAfterFrames(3);
  if (WaypointsManager::Instance) WaypointsManager::Instance->ProcessWaypoints();
  Hub().SetIsEverythingLoaded(true);
  LayoutState::Instance().SetIsLoaded(true);
  // Raised last, so that listeners find the flags set and the undo action in place.
  LayoutState::Instance().Loaded();
}

// Otherwise users might plan around a gap, or add the component again.
void ProductionLayoutManager::ReportUnplacedComponents() const {
  const auto& unplaced = registry_->UnplacedComponents();
  if (unplaced.empty() || ExperienceState::Instance().IsGuideLoading()) return;
  // The list isn't empty here, so there is one to name. With three unplaced, the text names this
  // one and speaks of 2 more.
  const std::string& name = unplaced.begin()->second->Name;
  layoutMenuManager_->MessageVM()->ShowMessage(
      Title(designReview_),
      unplaced.size() == 1 ? fmt::format("{} could not be loaded and is not shown. Saving keeps it.", name)
                           : fmt::format("{} and {} more could not be loaded and are not shown. Saving keeps them.",
                                         name, unplaced.size() - 1));
}

MeshNodeViewModel* ProductionLayoutManager::FindLayoutComponent(const std::string& id) const {
  const size_t colon = id.find(':');
  int instanceId = 0;
  if (colon != std::string::npos) {
    const auto [end, error] = std::from_chars(id.data(), id.data() + colon, instanceId);
    // The number has to fill everything before the colon: "12:" gives 12, whereas "12a:" stops at
    // the letter, and the id is then treated like one without a number.
    if (error == std::errc() && end == id.data() + colon) {
      MeshNodeViewModel* node = instanceId < 0 ? nullptr : registry_->GetMeshNodeForInstance(instanceId);
      // The id may continue after the component's name, so the id of a part inside it finds the
      // component as well.
      const bool isNamed = node && !node->InstanceName().empty() && id.starts_with(node->InstanceName());
      return isNamed ? node : nullptr;  // the ids of deleted components are given out again
    }
  }
  const SceneryAssembly* scenery = registry_->GetSceneryForInstance(kBaseSceneryId);
  // Inactive objects are included, so the base model is found even while it is hidden.
  return scenery ? scenery->Owner().GetBelow<MeshNodeViewModel>(engine::Reach::InactiveToo) : nullptr;
}

}  // namespace brindlow
