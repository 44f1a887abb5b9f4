// MultiUserManager: loading the model and the experience that the server has announced, on every user's device.
#include "browser/SelectModelViewModel.h"
#include "collaboration/sessions/client/NetworkClientMain.h"
#include "collaboration/sessions/pointers/PointerBehaviour.h"
#include "collaboration/sessions/scene/MultiUserManager.h"
#include "collaboration/sessions/scene/ScopedProgress.h"
#include "engine/core/World.h"
#include "inspection/hiding/HideShowManager.h"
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
#include "web/records/CADFile.h"

namespace brindlow {

using engine::Guid;
using engine::Task;

namespace {

ApplicationManager& Hub() {
  return ApplicationManager::Instance();
}

std::string NameOf(ExperienceType type) {
  constexpr const char* kNames[] = {"None", "Visualization", "Snapshots", "Layout", "FactoryLayout", "DesignReview"};
  return kNames[static_cast<int>(type)];
}

// Empty for a type that needs none.
std::string SceneOf(ExperienceType type) {
  if (MultiUserManager::IsLayoutType(type)) return "ExperienceLayout";
  return type == ExperienceType::Snapshots ? "ExperienceSnapshots" : "";
}

// The other users' edits name parts by their instance paths.
Task<> FillInstanceTable(engine::Ref<HideShowManager> table) {
  constexpr double kSliceMilliseconds = 3;
  engine::TimeSlice slice(kSliceMilliseconds);
  table->SetIntialInstances(std::map<std::string, engine::Ref<MeshNodeViewModel>>());
  co_await slice;
  for (const auto& part : AssemblyManager::Instance().ListComponents()) {
    if (table && part) table->AddInstance(*part);
    co_await slice;
  }
}

Task<> AwaitLogged(std::function<bool()> isReady, const char* ready, const char* waiting, const char* done) {
  if (isReady()) co_return VerboseDebug::Log("LoadExp: {}", ready);
  VerboseDebug::Log("LoadExp: {}...", waiting);
  while (!isReady()) co_await engine::NextFrame();
  VerboseDebug::Log("LoadExp: ...{}", done);
}

void ClearExperienceData() {
  ExperienceData::ModelId = {};
  ExperienceData::Experience = nullptr;
}

}  // namespace

bool MultiUserManager::IsLayoutType(ExperienceType type) {
  using enum ExperienceType;
  return type == Layout || type == FactoryLayout || type == DesignReview;
}

bool MultiUserManager::IsLoading() const {
  return SessionState::Instance().IsLoading();
}

// Stopping a load's routine closes its progress and switches gestures on again.
void MultiUserManager::StopLoading() {
  experienceLoad_.Stop();
  modelLoad_.Stop();
  if (ILoadManager::Instance) ILoadManager::Instance->CancelLoad();  // components that a layout asked for
}

// The presenter chooses another model; the others wait for it in the session.
void MultiUserManager::FailLoad(const std::string& title, const std::string& message) {
  if (!hasModel_) Hub().SetCurrentBaseCADFile(nullptr);
  if (isPresenter_) ShowModelSelection();
  ShowErrorPanelMessage(title, message, canSaveSession_, nullptr);
}

// The model -----------------------------------------------------------------------------------------------

void MultiUserManager::LoadModel(Guid id, std::vector<Guid> additiveExperiences) {
  if (isExiting_) return;
  if (ILoadManager::Instance->CanCancel()) VerboseDebug::Log("LoadModel: cancelling loadManager...");
  if (hasModel_) VerboseDebug::Log("Clearing data for model: {}", AssemblyManager::Instance().Name());
  StopLoading();
  hasModel_ = false;
  SessionState::Instance().SetIsLoading(true);
  stage_->Clear();
  modelLoad_ = StartRoutine(MonitorModelLoad(id, std::move(additiveExperiences)));
}

engine::Routine MultiUserManager::MonitorModelLoad(Guid id, std::vector<Guid> additiveExperiences) {
  do co_await engine::NextFrame();  // the old model and its experience are destroyed at the end of this one
  while (isInitialising_);
  const AcquireCADFileResult record = co_await GetCADFileAsyncCoroutine(id, false);
  if (const std::shared_ptr<CADFile> file = record.CADFile) {
    Hub().SetCurrentBaseCADFile(file);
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
  SessionState::Instance().SetIsLoading(false);
}

Task<> MultiUserManager::MonitorCADFileLoad(std::shared_ptr<CADFile> file, std::vector<Guid> additiveExperiences) {
  const ScopedProgress progress(progressPanelVM_, "Downloading " + file->Name);
  VerboseDebug::Log("MonitorCADFileLoad: waiting for loadManager...");
  const LoadManagerResult result = co_await stage_->Load(file);
  if (result.IsError) {
    VerboseDebug::Log("MonitorCADFileLoad: Error - {}", result.Error);
    co_return FailLoad("Model Load", result.Error);
  }
  VerboseDebug::Log("MonitorCADFileLoad: ...model loaded.");
  VerboseDebug::Log("MonitorCADFileLoad: Initialising model - isOriginatorOfLoad={}", TrueOrFalse(isOriginatorOfLoad_));
  if (selectModelVM_ && !file->BaseModelCADFile) selectModelVM_->SelectedModelLoaded(file);
  // Each of these steps visits all parts, so each has a frame of its own.
  co_await engine::NextFrame();
  stage_->Arrange();
  co_await engine::NextFrame();
  co_await FillInstanceTable(GetComponentManager());
  co_await stage_->Reveal();
  stage_->ResetMaterialSwaps(*file);
  co_await FinaliseModelLoad(file, std::move(additiveExperiences));
  hasModel_ = true;
}

Task<> MultiUserManager::FinaliseModelLoad(std::shared_ptr<CADFile> file, std::vector<Guid> additiveExperiences) {
  Hub().ModelLoaded(file->Diameter);
  if (const ICADModel* model = client_->ModelBehaviour()) Hub().ComponentSelected(model->SelectedComponent());
  if (!Hub().IsFixedOrigin()) co_await stage_->StartRoomTransition();  // a layout starts its own
  std::vector<std::shared_ptr<Experience>> additive;
  for (const Guid id : additiveExperiences)
    if (auto experience = file->GetExperienceByID(id)) additive.push_back(std::move(experience));
  stage_->StartAdditiveExperiences(file, additive);
  Hub().SetShrinkwrapAvailable(false);
}

// The experience ------------------------------------------------------------------------------------------

void MultiUserManager::LoadExperience(ExperienceType expType, Guid expId, bool useLayoutHeightOffset) {
  if (isExiting_) return;
  Hub().SetFixedModelOrigin(IsLayoutType(expType));
  experienceLoad_.Stop();
  experienceLoad_ = StartRoutine(LoadExperienceWhenReady(expType, expId, useLayoutHeightOffset));
}

engine::Routine MultiUserManager::LoadExperienceWhenReady(ExperienceType expType, Guid expId,
                                                          bool useLayoutHeightOffset) {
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
  if (!hasModel_ || !isLayoutExperience_) Hub().SetIsEverythingLoaded(true);  // a layout says so by itself
  hasInitialisedExperience_ = true;
}

Task<> MultiUserManager::AwaitModelAndUser() {
  const auto hasListing = [this] { return initialModelRefreshComplete_; };
  const auto hasLoaded = [this] { return !IsLoading(); };
  const auto hasUser = [this] { return client_->LocalUserBehaviour() != nullptr; };
  co_await AwaitLogged(hasListing, "_initialModelRefreshComplete is true", "Waiting for model files",
                       "model files set");
  co_await AwaitLogged(hasLoaded, "model has loaded", "Waiting for model to load", "model loaded");
  co_await AwaitLogged(hasUser, "LocalUserBehaviour is available", "Waiting for LocalUserBehaviour",
                       "LocalUserBehaviour set");
}

Task<> MultiUserManager::InitialiseExperience(ExperienceType expType, Guid expId, bool useLayoutHeightOffset) {
  if (CommentsViewModel* comments = Hub().CommentsVM()) comments->StopViewingComment();
  isLayoutExperience_ = false;
  stage_->CloseExperienceScenes();
  co_await engine::NextFrame();
  ClearExperienceData();
  if (expType != ExperienceType::None && !expId.IsEmpty()) {
    const bool isKnown = co_await SelectExperience(expType, expId, useLayoutHeightOffset);
    if (!isKnown) co_return;
  }
  isLayoutExperience_ = IsLayoutType(expType);
  actions_->SetHideShow(isPresenter_ && !isLayoutExperience_);
  if (MinimapManager::Instance) MinimapManager::Instance->SetMinimapAvailability(false);
  if (expType == ExperienceType::None) co_return;

  const bool isPlacedHere = std::exchange(isOriginatorOfLoad_, false) && client_->IsActiveHost();
  isPlacedHere ? stage_->ModelView().ShowModel() : stage_->ModelView().SetModel();
  ShowExperienceMenu();  // before the scene: a layout's panels don't survive another menu mode
  co_await OpenExperienceScene(expType);
  SetChannelsActive(client_->IsActiveHost());
  if (PanelsManager::Instance) PanelsManager::Instance->UpdateInterface();
  if (BaseCommentsManager::Instance) BaseCommentsManager::Instance->InitialiseComments();
}

// Fills ExperienceData. False, with an error on show, when the platform doesn't answer.
Task<bool> MultiUserManager::SelectExperience(ExperienceType expType, Guid expId, bool useLayoutHeightOffset) {
  const std::shared_ptr<CADFile> file = Hub().CurrentBaseCADFile();
  std::shared_ptr<Experience> listed = file->GetExperienceByID(expId);
  if (!listed) {  // it may have been saved since this device got the record
    const AcquireCADFileResult fresh = co_await GetCADFileAsyncCoroutine(file->Id, true);
    if (!fresh.CADFile) {
      FailLoad("Failed to acquire File", fresh.Error);
      co_return false;
    }
    listed = fresh.CADFile->GetExperienceByID(expId);
  }
  ExperienceData::ModelId = file->Id;
  ExperienceData::HonourHeightOffset = useLayoutHeightOffset;
  ExperienceData::Experience =
      listed ? std::make_shared<Experience>(*listed)
             : std::make_shared<Experience>(expId, "", NameOf(expType), engine::DateTime(), kMissingExperienceFile);
  co_return true;
}

Task<> MultiUserManager::OpenExperienceScene(ExperienceType expType) {
  const std::string scene = SceneOf(expType);
  Hub().SetProductStructureViewAvailable(expType == ExperienceType::Visualization);
  if (scene.empty()) co_return;
  const bool isOpen = co_await stage_->OpenExperienceScene(scene);
  if (!isOpen) co_return FailLoad("Model Load", "The selected experience is not supported");
  if (LayoutBehaviour::Instance)
    LayoutBehaviour::Instance->OnGrabModeTwoHandedTogglePressed.Add(this, &MultiUserManager::ShowSecondLaser);
}

void MultiUserManager::ShowExperienceMenu() {
  const bool isHost = client_->IsActiveHost();
  VerboseDebug::Log("Menu: Showing {} Menu (exp)", isHost ? "Active" : "inactive");
  isHost ? ShowMultiUserHostMenu() : ShowMultiUserClientMenu();
}

void MultiUserManager::ShowSecondLaser(bool isShown) {
  for (PointerBehaviour* pointer : client_->Owner().GetAllBelow<PointerBehaviour>())
    if (pointer->IsOwnSecondPointer()) pointer->ShowLaser(isShown);
}

}  // namespace brindlow
