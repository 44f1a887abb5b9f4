/*
 * Runs the viewer for a single user, from the model browser to a model with its experience and
 * back. A choice in the browser reaches LoadModel, which clears the stage, records the choice in
 * view_ and the shared experience state, and starts one routine that takes the model through the
 * steps of ModelStage. The view decides which experience follows and how the menu slots react.
 * Steps report trouble by throwing, and MonitorModelLoad turns that into a message and an empty
 * stage. Whatever replaces a load, be it a new choice, the browser, leaving or destruction, stops
 * the running one first.
 */
#include "viewer/VRStart.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "experiences/animation/AnimationManager.h"
#include "experiences/panoramas/PanoramicDownloadManager.h"
#include "guides/model/GuidesManager.h"
#include "input/locomotion/NavigationBehaviour.h"
#include "input/player/FadeView.h"
#include "layoutmodel/LayoutState.h"
#include "media/capture/MediaCaptureManager.h"
#include "scenes/minimap/MinimapManager.h"
#include "scenes/worldscenes/WorldSceneViewModel.h"
#include "shell/ApplicationManager.h"
#include "shell/ExperienceState.h"
#include "shell/Managers.h"
#include "start/DefaultPlatform.h"
#include "ui/IModelSelection.h"
#include "ui/menu/InteractionMenuManager.h"
#include "ui/panels/PanelsManager.h"
#include "viewer/CADModelViewModel.h"
#include "viewer/ExperienceChoice.h"
#include "viewer/ModelActions.h"
#include "viewer/ModelMoves.h"
#include "viewer/ModelStage.h"
#include "web/cache/FileCacheManager.h"
#include "web/ExperienceLoading.h"
#include "web/records/CADFile.h"
#include "web/WebClientManager.h"

namespace brindlow {

using engine::Task;

COMPONENT(VRStart, FIELD(stage_).Required(), FIELD(actions_).Required(), FIELD(worldSceneVM_).Required(),
          METHOD(ShowModelSelection), METHOD(ExitViewer))

namespace {

constexpr const char* kSnapshotsScene = "ExperienceSnapshots";
constexpr const char* kLayoutScene = "ExperienceLayout";
constexpr const char* kGuidesScene = "ExperienceGuides";
constexpr const char* kPanoramaScene = "ExperiencePanorama";
constexpr const char* kShrinkwrapScene = "ExperienceShrinkwrap";
constexpr const char* kNotSupported = "The selected experience is not supported";

// Ends a load with an error message for the user.
struct LoadFailure : std::runtime_error {
  using runtime_error::runtime_error;
};

ApplicationManager& Hub() {
  return ApplicationManager::Instance();
}

void SetMenuMode(InteractionMenuMode mode) {
  if (InteractionMenuManager::Instance) InteractionMenuManager::Instance->SetInteractionMenuMode(mode);
}

void SetMinimapAvailable(bool isAvailable) {
  if (MinimapManager::Instance) MinimapManager::Instance->SetMinimapAvailability(isAvailable);
}

// Uses the default platform when no custom address is set. It runs on changed settings, and at
// waking only if there is no client yet, so that an existing one is kept.
void UpdateOperationMode() {
  const std::string address = Hub().CustomUrl();
  WebClientManager::Create(address.empty() ? DefaultPlatform() : address);
}

}  // namespace

// Start and end ---------------------------------------------------------------------------------------

void VRStart::OnWake() {
  if (!Instance) Instance = this;
  Hub().SetOperationMode(OperationMode::SingleUser);
  actions_->Install([this] { ShowModelSelection(); });
  Hub().OnSettingsChanged.Set(this, UpdateOperationMode);
  InstallMenuSlots();
  if (!WebClientManager::Instance()) UpdateOperationMode();
}

void VRStart::InstallMenuSlots() {
  // The slots read view_ when they are called, so they needn't be set again for each view.
  // Snapshots can show the menu, with false for the argument, but does not hide it here.
  Hub().OnHideMenu.Set(this, [this] {
    if (view_ == ViewType::Visualization) stage_->ModelView().HideMenu();
  });
  Hub().OnShowMenu.Set(this, [this] {
    if (view_ == ViewType::Visualization || view_ == ViewType::Snapshots)
      stage_->ModelView().ShowMenu(view_ == ViewType::Visualization);
  });
}

void VRStart::OnStart() {
  if (IModelSelection* browser = Hub().ModelSelectionMenu()) {
    browser->ModelSelected.Add(this, [this](auto file, auto experience, bool, auto) { LoadModel(file, experience); });
    browser->ExitScene.Add(this, &VRStart::ExitViewer);
  }
  if (AnimationManager::Instance) AnimationManager::Instance->SetActiveState(true);
  if (NavigationBehaviour::Instance) NavigationBehaviour::Instance->StartNavigation();
  StartRoutine(MonitorStart());
}

engine::Routine VRStart::MonitorStart() {
  constexpr float kFadeInSeconds = 2;
  FadeView({0, 0, 0, 0}, kFadeInSeconds);
  const bool mustWait = worldSceneVM_->IsLoadingScene();  // a broken scene may have ended by the next frame
  if (!mustWait) ShowModelSelection();
  co_await engine::NextFrame();
  if (mustWait) co_await ShowSurroundingsLoading();
  // Read only after the waiting, when the scene has had time to fail. The browser has been asked
  // to show by then in either case, so the error does not keep the user from choosing a model.
  IErrorDisplay* errors = Hub().ErrorDisplay();
  if (errors && worldSceneVM_->IsError()) errors->ShowError("World Scene", "A valid scene could not be loaded.");
}

// A world scene puts the user into its middle when it comes, so they begin afterwards.
engine::Task<> VRStart::ShowSurroundingsLoading() {
  IProgressIndicator* progress = Hub().ProgressIndicator();
  if (progress) progress->ShowProgress("Loading the surroundings...", nullptr, true);
  while (worldSceneVM_->IsLoadingScene()) co_await engine::NextFrame();
  if (progress) progress->SetProgress(1, true);
  ShowModelSelection();
}

void VRStart::ExitViewer() {
  // The handle doubles as a guard: a second exit is ignored, and LoadModel refuses a choice made
  // while the view fades out.
  if (leaving_.IsRunning()) return;
  StopLoad();
  Hub().SetCurrentBaseCADFile(nullptr);
  leaving_ = StartRoutine(LoadHomeScene());
}

engine::Routine VRStart::LoadHomeScene() {
  constexpr float kFadeOutSeconds = 0.2f;
  FadeView({0, 0, 0, 1}, kFadeOutSeconds);
  // Waits exactly as long as the fade takes, so the change of scene happens in the dark.
  co_await engine::Seconds(kFadeOutSeconds);
  Hub().Home();
}

void VRStart::OnDestroy() {
  // The load goes first, because its steps use the stage and the hub. The stage itself isn't
  // cleared here; ModelStage drops what outlives the scene when it is destroyed.
  StopLoad();
  if (MediaCaptureManager* media = ApplicationManager::Instance().MediaCaptureManager())
    media->ClearCurrentMediaCaptureManagers();
  Hub().SetCurrentBaseCADFile(nullptr);
  Hub().SetOperationMode(OperationMode::Configuration);
  SetMenuMode(InteractionMenuMode::NoInteraction);
}

void VRStart::ShowModelSelection() {
  ClearStage();
  Hub().SetCurrentBaseCADFile(nullptr);
  if (IModelSelection* browser = Hub().ModelSelectionMenu()) browser->Show();
  view_ = ViewType::SelectModel;
}

// Stopping the routine cancels the load within this call: it closes the progress panel, switches gestures on again,
// and can say nothing more about a model that is no longer wanted.
void VRStart::StopLoad() {
  load_.Stop();
  if (ILoadManager::Instance) ILoadManager::Instance->CancelLoad();  // components that an experience asked for
  // A StartLayout that is stopped halfway never reaches its own reset of this flag.
  ExperienceState::Instance().SetIsGuideLoading(false);
}

void VRStart::ClearStage() {
  StopLoad();
  // Has to be asked before the stage is cleared, which empties the list of open scenes. After a
  // panorama the last world scene is made current again, if there was one.
  if (stage_->IsExperienceSceneOpen(kPanoramaScene) && WorldSceneManager::Instance)
    if (WorldScene last = WorldSceneManager::Instance->GetLastLoadedWorldScene())
      worldSceneVM_->SetCurrentWorldScene(last);
  stage_->Clear();
}

// Loading ---------------------------------------------------------------------------------------------

void VRStart::LoadModel(std::shared_ptr<CADFile> file, std::shared_ptr<Experience> experience) {
  if (leaving_.IsRunning()) return;
  // Comes before the new state is set: it resets the guide flag, and would undo the value that is
  // set below.
  ClearStage();
  Hub().SetCurrentBaseCADFile(file);
  const ExperienceChoice choice = ExperienceChoice::For(*file, experience.get());
  view_ = choice.view;
  ExperienceState::Instance().SetIsGuideLoading(choice.isGuide);
  ExperienceData::ModelId = file->Id;
  ExperienceData::Experience = choice.experience;
  // A guide stores places in the world of a layout whose floor is at height 0.
  if (const IModelSelection* browser = Hub().ModelSelectionMenu(); browser && experience)
    ExperienceData::HonourHeightOffset = browser->UseLayoutHeightOffset() && !choice.isGuide;
  // Started last, because the routine reads view_, the guide flag and the experience that were
  // just recorded.
  load_ = StartRoutine(MonitorModelLoad(std::move(file)));
}

engine::Routine VRStart::MonitorModelLoad(std::shared_ptr<CADFile> file) {
  // LoadFailure is itself a std::exception, so its handler must stand first. Its text is already
  // meant for the user and is shown as it is; other exceptions appear under the file's name as a
  // failed download.
  try {
    co_await (view_ == ViewType::PanoramicImages ? StartPanorama(file) : OpenModel(file));
    RefreshMinimap();
  } catch (const LoadFailure& failure) {
    Fail("Model Load", failure.what());
  } catch (const std::exception& failure) {
    Fail(file->Name, std::string("Failed to download file:\n") + failure.what());
  }
}

void VRStart::Fail(const std::string& title, const std::string& message) {
  ExperienceState::Instance().SetIsGuideLoading(false);
  // Clears the stage directly and not through ClearStage, which would stop load_, the very routine
  // that this is called from.
  stage_->Clear();
  Hub().SetCurrentBaseCADFile(nullptr);
  view_ = ViewType::ErrorView;
  if (IModelSelection* browser = Hub().ModelSelectionMenu()) {
    const InteractionMenuManager* menu = InteractionMenuManager::Instance;
    // Once a step has changed the menu's mode, the browser has to be shown again. With the mode
    // still SelectModel, or without a menu, it is only enabled.
    if (menu && menu->InteractionMenuMode() != InteractionMenuMode::SelectModel) browser->Show();
    browser->EnableMenu();
  }
  IErrorDisplay* errors = Hub().ErrorDisplay();
  if (!errors) return;
  // The message may be closed long after this call. The reference covers a viewer destroyed
  // meanwhile, and the test of view_ keeps a newer load from being set back to the selection.
  errors->ShowError(title, message, [viewer = engine::Ref(this)] {
    if (viewer && viewer->view_ == ViewType::ErrorView) viewer->view_ = ViewType::SelectModel;
  });
}

Task<> VRStart::OpenModel(std::shared_ptr<CADFile> file) {
  const LoadManagerResult result = co_await stage_->Load(file);
  if (result.IsError) throw LoadFailure(result.Error);
  // A file with a base model is not reported to the browser.
  if (IModelSelection* browser = Hub().ModelSelectionMenu(); browser && !file->BaseModelCADFile)
    browser->SelectedModelLoaded(file);
  // Must precede Arrange, which reads it to decide between centring the model and keeping its
  // origin. StartRoomTransition depends on it as well.
  Hub().SetFixedModelOrigin(IsLayoutView());
  SetHideShow(!IsLayoutView());
  Hub().ModelLoaded(file->Diameter);

  engine::Log::Info("Starting experience: {}", engine::EnumText(view_));
  // The pauses between the steps spread their work over several frames, and at each of them
  // StopLoad can end the sequence.
  co_await engine::NextFrame();
  stage_->Arrange();
  co_await engine::NextFrame();
  stage_->ModelView().ShowModel();
  co_await stage_->Reveal();
  if (IsLayoutView())
    co_await StartLayout(file);
  else if (view_ == ViewType::Snapshots)
    co_await StartExperience(kSnapshotsScene, InteractionMenuMode::SingleUserExperience);
  else
    co_await StartVisualisation(file);
}

Task<> VRStart::StartVisualisation(std::shared_ptr<CADFile> file) {
  stage_->ResetMaterialSwaps(*file);
  // Starts with these features unavailable, so that nothing remains from the previous model. The
  // steps below change that where the file or the chosen experience allows it.
  Hub().SetAnimationAvailable(false);
  Hub().SetShrinkwrapAvailable(false);
  Hub().SetProductStructureViewAvailable(true);
  SetMinimapAvailable(false);
  co_await stage_->StartRoomTransition();
  // Without a chosen experience, the file's own animations and PMI are added to the model. A
  // chosen shrinkwrap opens its scene instead, and another choice adds nothing at this point.
  if (!ExperienceData::Experience) {
    stage_->StartAdditiveExperiences(file, file->Experiences);
  } else if (ExperienceChoice::IsShrinkwrap(*ExperienceData::Experience)) {
    const bool isOpen = co_await stage_->OpenExperienceScene(kShrinkwrapScene);
    // A scene that can't be opened only leaves the feature unavailable here. The model stays
    // usable, whereas in StartExperience the same failure ends the load.
    Hub().SetShrinkwrapAvailable(isOpen);
    if (PanelsManager::Instance) PanelsManager::Instance->UpdateInterface();
  }
  SetMenuMode(InteractionMenuMode::SingleUserVisualisation);
}

Task<> VRStart::StartLayout(std::shared_ptr<CADFile> file) {
  co_await StartExperience(kLayoutScene, InteractionMenuMode::SingleUserLayouts);
  if (IsLoadingGuide()) {
    co_await engine::NextFrame();  // the layout's scene has started, which needs its panels
    SetMenuMode(InteractionMenuMode::SingleUserGuides);
    // The guide's scene is opened only once the layout has loaded. If that never happens, StopLoad
    // ends the wait.
    co_await engine::Until([] { return LayoutState::Instance().IsLoaded(); });
    const bool isOpen = co_await stage_->OpenExperienceScene(kGuidesScene);
    if (!isOpen) throw LoadFailure(kNotSupported);
    GuidesManager::Instance->LoadGuide(file->Guide);
    ExperienceState::Instance().SetIsGuideLoading(false);
  }
  stage_->ResetMaterialSwaps(*file);
}

// No model is loaded: the record names the panorama's package.
Task<> VRStart::StartPanorama(std::shared_ptr<CADFile> file) {
  const auto cache = Managers::Get<FileCacheManager>();
  const FileCacheManager::FilePath packagePath =
      cache ? cache->PlaceOf(CachedFileType::Panoramic, file->Id, file->Name) : std::nullopt;
  // A missing cache and a package without a place in it end alike, before the menu or the
  // panoramic state is touched.
  if (!packagePath) throw LoadFailure(file->Name + " is not available for local download.");
  SetMinimapAvailable(true);
  // Set ahead of the scene, so that its components find it when they start. StartExperience takes
  // it back if the scene fails to open.
  Hub().SetIsInPanoramic(true);
  co_await StartExperience(kPanoramaScene, InteractionMenuMode::PanoramicImages);
  PanoramicDownloadManager::Instance->ForceStart(*packagePath, file);
}

Task<> VRStart::StartExperience(std::string scene, InteractionMenuMode menuMode) {
  // The mode is in force before the scene's components start. If opening fails, the changed mode
  // also tells Fail to show the browser again.
  SetMenuMode(menuMode);
  const bool isOpen = co_await stage_->OpenExperienceScene(std::move(scene));
  if (!isOpen) {
    Hub().SetIsInPanoramic(false);  // normally done by the panorama's scene
    throw LoadFailure(kNotSupported);
  }
  if (PanelsManager::Instance) PanelsManager::Instance->UpdateInterface();
}

// Called by other features ------------------------------------------------------------------------------

bool VRStart::IsLayoutView() const {
  // These three views share a fixed origin, have no hiding of parts and open the layout scene.
  return view_ == ViewType::Layout || view_ == ViewType::FactoryLayout || view_ == ViewType::DesignReview;
}

bool VRStart::IsLoadingGuide() const {
  // LoadModel sets this flag; StartLayout takes it back when the guide has been handed over,
  // StopLoad and Fail when it won't be.
  return ExperienceState::Instance().IsGuideLoading();
}

void VRStart::SetHideShow(bool isAvailable) {
  actions_->SetHideShow(isAvailable);
}

void VRStart::InitialPositioning() {
  stage_->ModelView().Owner().SetActive(true);
}

}  // namespace brindlow
