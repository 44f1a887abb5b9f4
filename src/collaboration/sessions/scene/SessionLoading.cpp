/*
 * Two routines work side by side, one for the model and one for the experience shown with it, and
 * a new load replaces the routine of its own kind. The experience routine polls once a frame until
 * the listing, the model and the local user are there, then reads hasModel_ to learn whether the
 * model came through. What was chosen is handed to the opened scene through the static
 * ExperienceData. Initialise has to run first, since the loads use its references unchecked, and
 * RefreshListing has to run too, or FindRecord keeps waiting.
 */
#include "collaboration/sessions/scene/SessionLoading.h"

#include "browser/listing/ListingManager.h"
#include "browser/SelectModelViewModel.h"
#include "collaboration/sessions/client/NetworkClientMain.h"
#include "collaboration/sessions/pointers/PointerBehaviour.h"
#include "collaboration/sessions/scene/MultiUserManager.h"
#include "collaboration/sessions/scene/ScopedProgress.h"
#include "engine/core/World.h"
#include "inspection/hiding/HideShowManager.h"
#include "layout/editing/ISharedLayout.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layout/editing/ProductionLayoutManager.h"
#include "model/tree/AssemblyManager.h"
#include "protocol/ICADModel.h"
#include "review/comments/CommentsViewModel.h"
#include "scenes/minimap/MinimapManager.h"
#include "shell/ApplicationManager.h"
#include "shell/Diagnostics.h"
#include "shell/SessionState.h"
#include "shell/TrueOrFalse.h"
#include "ui/panels/PanelsManager.h"
#include "viewer/CADModelViewModel.h"
#include "viewer/ModelActions.h"
#include "viewer/ModelStage.h"
#include "web/ExperienceLoading.h"
#include "web/PreferenceManager.h"
#include "web/records/CADFile.h"

namespace brindlow {

using engine::Guid;
using engine::Task;

namespace {

ApplicationManager& Hub() {
  return ApplicationManager::Instance();
}

std::string NameOf(ExperienceType type) {
  // Indexed by the enum's number without a check, so the order has to follow ExperienceType, and a
  // new type needs its name here. SelectExperience also puts the name into an Experience that it
  // makes, so these are data as well as log text.
  constexpr const char* kNames[] = {"None", "Visualization", "Snapshots", "Layout", "FactoryLayout", "DesignReview"};
  return kNames[static_cast<int>(type)];
}

// Empty for a type that needs none.
std::string SceneOf(ExperienceType type) {
  // The layout types share one scene. Visualization gives an empty name, at which
  // OpenExperienceScene stops before it opens anything.
  if (SessionLoading::IsLayoutType(type)) return "ExperienceLayout";
  return type == ExperienceType::Snapshots ? "ExperienceSnapshots" : "";
}

// The other users' edits name parts by their instance paths.
Task<> FillInstanceTable(engine::Ref<HideShowManager> table) {
  // The slice is awaited after each part, so that filling the table for a large model needn't hold
  // up a single frame.
  constexpr double kSliceMilliseconds = 3;
  engine::TimeSlice slice(kSliceMilliseconds);
  table->SetIntialInstances(std::map<std::string, engine::Ref<MeshNodeViewModel>>());
  co_await slice;
  for (const auto& part : AssemblyManager::Instance().ListComponents()) {
    // Both are tested again in each pass, because the table may be destroyed while this task is
    // suspended.
    if (table && part) table->AddInstance(*part);
    co_await slice;
  }
}

// The condition is tested before the first wait, so one that already holds costs no frame. There
// is no time limit: the wait ends when the condition holds or when the routine around it is
// stopped.
Task<> AwaitLogged(std::function<bool()> isReady, const char* ready, const char* waiting, const char* done) {
  if (isReady()) co_return VerboseDebug::Log("LoadExp: {}", ready);
  VerboseDebug::Log("LoadExp: {}...", waiting);
  while (!isReady()) co_await engine::NextFrame();
  VerboseDebug::Log("LoadExp: ...{}", done);
}

// HonourHeightOffset keeps its old value here; SelectExperience writes it together with the other
// two.
void ClearExperienceData() {
  ExperienceData::ModelId = {};
  ExperienceData::Experience = nullptr;
}

}  // namespace

void SessionLoading::Initialise(MultiUserManager& session, NetworkClientMain& client, ModelStage& stage,
                                ModelActions& actions) {
  session_ = &session;
  client_ = &client;
  stage_ = &stage;
  actions_ = &actions;
  progressPanelVM_ = Hub().ProgressIndicator();
}

bool SessionLoading::IsLayoutType(ExperienceType type) {
  using enum ExperienceType;
  // The answer decides more than the scene: these types get a fixed model origin, and the layout
  // itself then reports that everything is loaded.
  return type == Layout || type == FactoryLayout || type == DesignReview;
}

// Stopping a load's routine closes its progress and switches gestures on again.
void SessionLoading::Stop() {
  experienceLoad_.Stop();
  modelLoad_.Stop();
  if (ILoadManager::Instance) ILoadManager::Instance->CancelLoad();  // components that a layout asked for
}

bool SessionLoading::HasFailed() const {
  const ProductionLayoutManager* layout = ProductionLayoutManager::Instance;
  // A layout that is still opening isn't a failure yet: with HasLayoutLoaded false and IsOpening
  // true, this half gives false. Without a layout manager, the flag alone decides.
  return hasFailed_ || (layout && !layout->HasLayoutLoaded() && !layout->IsOpening());
}

// The presenter chooses another model; the others wait for it in the session.
void SessionLoading::FailLoad(const std::string& title, const std::string& message) {
  hasFailed_ = true;
  // The record goes when no model came up. If just the experience fails, hasModel_ is true, and
  // the model stays with its record.
  if (!hasModel_) Hub().SetCurrentBaseCADFile(nullptr);
  if (session_->IsPresenter()) session_->ShowModelSelection();
  Hub().ErrorDisplay()->ShowError(title, message);
}

// Records -------------------------------------------------------------------------------------------------

// A refresh that fails counts as complete: a record that isn't listed is fetched by itself.
engine::Routine SessionLoading::RefreshListing() {
  // With paged listing there is no full list to wait for, so hasListing_ is set at once, and
  // FindRecord can go on to ask for single records.
  if (!PreferenceManager::Instance().UsePagedModelListing()) {
    SelectableRefreshManager::Instance().RefreshModels(false);
    while (SelectableRefreshManager::Instance().IsRefreshing()) co_await engine::NextFrame();
  }
  hasListing_ = true;
}

Task<AcquireCADFileResult> SessionLoading::FindRecord(Guid modelId, bool forceAcquireFromServer) {
  while (!hasListing_) co_await engine::NextFrame();
  // Created after the wait for the listing, so the message covers the request alone. It closes
  // with the scope, also when the routine is stopped midway.
  const ScopedProgress progress(progressPanelVM_, "Acquiring Model Info...");
  co_return co_await ListingManager::Instance().GetModelByIDAsync(modelId, forceAcquireFromServer);
}

// The model -----------------------------------------------------------------------------------------------

void SessionLoading::LoadModel(Guid id, std::vector<Guid> additiveExperiences) {
  if (session_->IsLeaving()) return;
  if (ILoadManager::Instance->CanCancel()) VerboseDebug::Log("LoadModel: cancelling loadManager...");
  if (hasModel_) VerboseDebug::Log("Clearing data for model: {}", AssemblyManager::Instance().Name());
  // This stops a waiting experience too, so LoadExperience has to be called after LoadModel if its
  // experience is to appear on the new model.
  Stop();
  hasModel_ = hasFailed_ = false;
  // Set here and not in the routine, so that a LoadExperience that follows directly waits for this
  // model. hasModel_ is already false by then, so the old model can't be taken for the new one.
  SessionState::Instance().SetIsLoading(true);
  stage_->Clear();
  modelLoad_ = StartRoutine(MonitorModelLoad(id, std::move(additiveExperiences)));
}

engine::Routine SessionLoading::MonitorModelLoad(Guid id, std::vector<Guid> additiveExperiences) {
  // With the session already initialised this waits one frame, otherwise until the session is
  // ready.
  do co_await engine::NextFrame();  // the old model and its experience are destroyed at the end of this one
  while (session_->IsInitialising());
  const AcquireCADFileResult record = co_await FindRecord(id, false);
  // There are three outcomes: a record is loaded, no record and no error text means that the id is
  // unknown, and an error text means that the request itself failed.
  if (const std::shared_ptr<CADFile> file = record.CADFile) {
    Hub().SetCurrentBaseCADFile(file);
    // Catches what any step of the load throws, the finishing steps included, so that the routine
    // still gets to the line that ends the loading state.
    try {
      co_await MonitorCADFileLoad(file, std::move(additiveExperiences));
    } catch (const std::exception& failure) {
      FailLoad(file->Name, std::string("Failed to download file:\n") + failure.what());
    }
  } else if (record.Error.empty()) {
    FailLoad("Unrecognised File ID", "The requested CAD model could not be found!");
  } else {
    FailLoad("Failed to acquire File", record.Error);
  }
  // Reached after success and failure alike. AwaitModelAndUser waits for this, and without it the
  // experience routine would go on waiting after a failed load.
  SessionState::Instance().SetIsLoading(false);
}

Task<> SessionLoading::MonitorCADFileLoad(std::shared_ptr<CADFile> file, std::vector<Guid> additiveExperiences) {
  const ScopedProgress progress(progressPanelVM_, "Downloading " + file->Name);
  VerboseDebug::Log("MonitorCADFileLoad: waiting for loadManager...");
  const LoadManagerResult result = co_await stage_->Load(file);
  if (result.IsError) {
    VerboseDebug::Log("MonitorCADFileLoad: Error - {}", result.Error);
    co_return FailLoad("Model Load", result.Error);
  }
  VerboseDebug::Log("MonitorCADFileLoad: ...model loaded.");
  VerboseDebug::Log("MonitorCADFileLoad: Initialising model - isOriginatorOfLoad={}", TrueOrFalse(isOriginatorOfLoad_));
  IModelSelection* browser = Hub().ModelSelectionMenu();
  if (browser && !file->BaseModelCADFile) browser->SelectedModelLoaded(file);
  // Each of these steps visits all parts, so each has a frame of its own.
  co_await engine::NextFrame();
  stage_->Arrange();
  co_await engine::NextFrame();
  co_await FillInstanceTable(HideShowManager::Instance);
  co_await stage_->Reveal();
  stage_->ResetMaterialSwaps(*file);
  co_await FinaliseModelLoad(file, std::move(additiveExperiences));
  // Set last, so that an exception in a step above leaves it false and the waiting experience is
  // dropped.
  hasModel_ = true;
}

Task<> SessionLoading::FinaliseModelLoad(std::shared_ptr<CADFile> file, std::vector<Guid> additiveExperiences) {
  Hub().ModelLoaded(file->Diameter);
  if (const ICADModel* model = client_->ModelBehaviour()) Hub().ComponentSelected(model->SelectedComponent());
  // LoadExperience may have fixed the origin while the model was still being downloaded, so it is
  // asked about here, at the end.
  if (!Hub().IsFixedOrigin()) co_await stage_->StartRoomTransition();  // a layout starts its own
  std::vector<std::shared_ptr<Experience>> additive;
  // Ids that the record doesn't have are passed over: three ids with one unknown give two
  // experiences, in the order of the ids.
  for (const Guid id : additiveExperiences)
    if (auto experience = file->GetExperienceByID(id)) additive.push_back(std::move(experience));
  stage_->StartAdditiveExperiences(file, additive);
  Hub().SetShrinkwrapAvailable(false);
}

// The experience ------------------------------------------------------------------------------------------

void SessionLoading::LoadExperience(ExperienceType expType, Guid expId, bool useLayoutHeightOffset) {
  if (session_->IsLeaving()) return;
  // Set at once and not in the routine: FinaliseModelLoad reads it while the experience is still
  // waiting for the model.
  Hub().SetFixedModelOrigin(IsLayoutType(expType));
  experienceLoad_.Stop();
  experienceLoad_ = StartRoutine(LoadExperienceWhenReady(expType, expId, useLayoutHeightOffset));
}

engine::Routine SessionLoading::LoadExperienceWhenReady(ExperienceType expType, Guid expId,
                                                        bool useLayoutHeightOffset) {
  // None closes what is open and needs no model, so it skips the waiting and also works after a
  // failed load.
  const bool needsModel = expType != ExperienceType::None;
  if (needsModel)
    co_await AwaitModelAndUser();
  else
    VerboseDebug::Log("LoadExp: expType is None");
  if (hasModel_ || !needsModel) {
    VerboseDebug::Log("LoadExp: Calling InitialiseExperience({},{})", NameOf(expType), expId.ToText());
    co_await InitialiseExperience(expType, expId, useLayoutHeightOffset);
  } else {
    VerboseDebug::Log("LoadExp: Load cancelled");
    ClearExperienceData();
  }
  // If the model failed, InitialiseExperience wasn't called and isLayoutExperience_ may still be
  // true from the experience before. The test of hasModel_ covers that case, in which no layout
  // would report.
  if (!hasModel_ || !isLayoutExperience_) Hub().SetIsEverythingLoaded(true);  // a layout says so by itself
  // Set after a failure as well, so that whoever waits for HasInitialisedExperience gets an end to
  // the wait.
  hasInitialisedExperience_ = true;
}

Task<> SessionLoading::AwaitModelAndUser() {
  const auto hasListing = [this] { return hasListing_; };
  // This also holds after a failed load, so the caller still has to look at hasModel_.
  const auto hasLoaded = [] { return !SessionState::Instance().IsLoading(); };
  const auto hasUser = [this] { return client_->LocalUserBehaviour() != nullptr; };
  co_await AwaitLogged(hasListing, "_initialModelRefreshComplete is true", "Waiting for model files",
                       "model files set");
  co_await AwaitLogged(hasLoaded, "model has loaded", "Waiting for model to load", "model loaded");
  co_await AwaitLogged(hasUser, "LocalUserBehaviour is available", "Waiting for LocalUserBehaviour",
                       "LocalUserBehaviour set");
}

Task<> SessionLoading::InitialiseExperience(ExperienceType expType, Guid expId, bool useLayoutHeightOffset) {
  if (CommentsViewModel* comments = Hub().CommentsVM()) comments->StopViewingComment();
  // False until the selection has succeeded. If SelectExperience fails, LoadExperienceWhenReady
  // therefore reports the end of loading itself instead of leaving it to a layout.
  isLayoutExperience_ = false;
  stage_->CloseExperienceScenes();
  // The closing scenes get one more frame with the old ExperienceData before it is cleared.
  co_await engine::NextFrame();
  ClearExperienceData();
  if (expType != ExperienceType::None && !expId.IsEmpty()) {
    const bool isKnown = co_await SelectExperience(expType, expId, useLayoutHeightOffset);
    if (!isKnown) co_return;
  }
  isLayoutExperience_ = IsLayoutType(expType);
  actions_->SetHideShow(session_->IsPresenter() && !isLayoutExperience_);
  if (MinimapManager::Instance) MinimapManager::Instance->SetMinimapAvailability(false);
  // ExpectExperience clears hasInitialisedExperience_ for a request of this user, and it is set
  // again after this method. If it is true here, no such request is pending.
  if (expType == ExperienceType::None) {
    // Another presenter's choice, which they can't go on with: the menu of what was open goes with it.
    if (hasInitialisedExperience_ && client_->IsPresenter()) session_->ShowMenuOfRole("none");
    co_return;
  }

  // The exchange comes first, so the claim is used up even if the user is no longer presenter, and
  // a later load doesn't inherit it. None returns above and leaves the claim standing.
  const bool isPlacedHere = std::exchange(isOriginatorOfLoad_, false) && client_->IsPresenter();
  isPlacedHere ? stage_->ModelView().ShowModel() : stage_->ModelView().SetModel();
  session_->ShowMenuOfRole("exp");  // before the scene: a layout's panels don't survive another menu mode
  co_await OpenExperienceScene(expType);
  session_->SetChannelsActive(client_->IsPresenter());
  if (PanelsManager::Instance) PanelsManager::Instance->UpdateInterface();
  if (CommentsManager::Instance) CommentsManager::Instance->InitialiseComments();
}

// Fills ExperienceData. False, with an error on show, when the platform doesn't answer.
Task<bool> SessionLoading::SelectExperience(ExperienceType expType, Guid expId, bool useLayoutHeightOffset) {
  // A type other than None gets here with hasModel_ true, so MonitorModelLoad has set this record.
  const std::shared_ptr<CADFile> file = Hub().CurrentBaseCADFile();
  std::shared_ptr<Experience> listed = file->GetExperienceByID(expId);
  if (!listed) {  // it may have been saved since this device got the record, or have another name by now
    // A follower asks for the shared version before the record is fetched, so that the record is
    // the later of the two. If id A was announced but the layout is now saved as B, the search for
    // A fails and the one for B finds it.
    std::optional<LayoutSaveInfo> shared;
    if (IsLayoutType(expType) && SessionState::Instance().IsFollower())
      shared = co_await ISharedLayout::AskForVersion();
    const AcquireCADFileResult fresh = co_await FindRecord(file->Id, true);
    if (fresh.CADFile) listed = fresh.CADFile->GetExperienceByID(expId);
    if (fresh.CADFile && !listed && shared) listed = fresh.CADFile->GetExperienceByID(shared->ExperienceID);
    if (!listed && !fresh.Error.empty()) {  // only the platform can tell that it is a new one
      FailLoad("Failed to acquire File", fresh.Error);
      co_return false;
    }
  }
  ExperienceData::ModelId = file->Id;
  ExperienceData::HonourHeightOffset = useLayoutHeightOffset;
  // A copy, so that assigning to its fields leaves the record's own object as it is. An experience
  // that isn't found but brought no error counts as new, and gets the requested id and an empty
  // name.
  ExperienceData::Experience =
      listed ? std::make_shared<Experience>(*listed)
             : std::make_shared<Experience>(expId, "", NameOf(expType), engine::DateTime(), kMissingExperienceFile);
  co_return true;
}

Task<> SessionLoading::OpenExperienceScene(ExperienceType expType) {
  const std::string scene = SceneOf(expType);
  // Comes before the early return, so that it is set for types without a scene too.
  Hub().SetProductStructureViewAvailable(expType == ExperienceType::Visualization);
  if (scene.empty()) co_return;
  const bool isOpen = co_await stage_->OpenExperienceScene(scene);
  if (!isOpen) co_return FailLoad("Model Load", "The selected experience is not supported");
  // Looked up after the scene has opened. Both events lead to the same update, which ignores their
  // arguments and reads the present state.
  if (LayoutBehaviour* layout = LayoutBehaviour::Instance) {
    layout->OnGrabModeTwoHandedTogglePressed.Add(this, [this](bool) { UpdateSecondLaser(); });
    layout->InteractionModeChanged.Add(this, [this](InteractionMode) { UpdateSecondLaser(); });
  }
}

void SessionLoading::UpdateSecondLaser() {
  for (PointerBehaviour* pointer : client_->Owner().GetAllBelow<PointerBehaviour>())
    if (pointer->IsOwnSecondPointer()) pointer->ShowLaser(PointerBehaviour::GrabsWithBothHands());
}

}  // namespace brindlow
