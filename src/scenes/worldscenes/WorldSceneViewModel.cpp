/*
 * Decides what surrounds the user: a world scene loaded from a package, or a pair of colours and
 * skybox. Choices arrive from tiles, the cycle button, stored preferences and mixed reality
 * changes. A wanted world scene is put into wantedWorldScene_, and one LoadWanted routine works
 * until that is null; choosing colours or a skybox clears it and so cancels the loading. As the
 * choice can change during any wait, the loading code compares it again afterwards. The result is
 * stored in the preferences and outlined on the panel.
 */
#include "scenes/worldscenes/WorldSceneViewModel.h"

#include "engine/core/Log.h"
#include "engine/core/Tasks.h"
#include "engine/data/Fields.h"
#include "engine/data/Preferences.h"
#include "engine/devices/XrOrigin.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/Surroundings.h"
#include "engine/scene/ScenePackage.h"
#include "input/locomotion/NavigationBehaviour.h"
#include "input/locomotion/TeleportController.h"
#include "input/mixedreality/MixedRealityManager.h"
#include "input/player/FadeView.h"
#include "scenes/minimap/MinimapManager.h"
#include "scenes/worldscenes/NavigationSettings.h"
#include "scenes/worldscenes/SceneSelectionPanel.h"
#include "scenes/worldscenes/TeleportBehaviour.h"
#include "shell/ApplicationManager.h"
#include "ui/menu/OverlayMenuManager.h"
#include "web/PreferenceManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(WorldSceneViewModel, FIELD(mode_), FIELD(worldSceneLayersToLeaveUnchanged_),
          METHOD(OnCycleSceneButtonPressed))

namespace {

// Packages come from outside, so only components that display scenery are allowed.
constexpr std::string_view kWorldSceneComponents[] = {
    "MeshRenderer", "MeshCollider",    "BoxCollider",        "SphereCollider",    "CapsuleCollider",
    "Light",        "ReflectionProbe", "NavigationSettings", "TeleportBehaviour",
};
// Enter waits for the whole fade-out before it unloads anything, so the exchange happens behind
// black.
constexpr float kFadeOutSeconds = 0.2f, kFadeInSeconds = 2;

template <class T>
int IndexOf(const std::vector<T>& list, const T& item) {
  const auto found = std::ranges::find(list, item);
  // The -1 is useful to callers that step forward: adding 1 gives 0, the first item.
  return found == list.end() ? -1 : static_cast<int>(found - list.begin());
}

template <class T>
const T& StoredOrFirst(const std::vector<T>& list, std::string_view key) {
  const int index = Preferences::Instance().GetInt(key, -1);
  // The list must not be empty. A stored 7 in a list of 5, or the default of -1, gives item 0.
  return list[index >= 0 && index < std::ssize(list) ? index : 0];
}

// For sessions, where users teleport onto the grid room's floor: the scene's own areas would cover it.
class TeleportsSwitchedOff : public ITeleportController {
 public:
  void SetTeleportAreas(Objects areas) override {
    for (SceneObject* area : areas)
      if (area) area->SetActive(false);
  }
  // Points need the same treatment as areas: each object is switched off.
  void SetTeleportPoints(Objects points) override { SetTeleportAreas(std::move(points)); }
};

// Keeps a flag set for as long as a routine runs, however that ends.
class ScopedFlag {
 public:
  // The flag must be a member of the owner, as the owner's existence decides whether it may still
  // be written.
  ScopedFlag(Object* owner, bool& flag) : owner_(owner), flag_(flag) { flag_ = true; }
  ~ScopedFlag() {
    // The routine may end because its owner is gone, and then the flag is gone too.
    if (owner_) flag_ = false;
  }
  // A copy's destructor would clear the flag while the routine is still running.
  ScopedFlag(const ScopedFlag&) = delete;

 private:
  Ref<Object> owner_;
  bool& flag_;
};

}  // namespace

void WorldSceneViewModel::Initialise() {
  // Set before anything else, because LoadFirstScene can lead to LoadWorldScene, which calls
  // Initialise again.
  if (std::exchange(hasInitialised_, true)) return;
  worldSceneManager_ = WorldSceneManager::Instance;
  sceneColoursManager_ = SceneColoursManager::Instance;
  useWorldScenesInCollaboration_ = PreferenceManager::Instance().AllowWorldScenesInCollaboration();
  if (worldSceneManager_)
    worldSceneManager_->AvailableWorldScenesChanged.Add(this, &WorldSceneViewModel::OnAvailableWorldScenesChanged);
  // Called by hand once, since the manager wakes earlier and its first announcement was made
  // before this subscription.
  OnAvailableWorldScenesChanged();
  if (SceneColoursManager* colours = sceneColoursManager_) {
    colours->AvailableSceneColoursChanged.Add(this, &WorldSceneViewModel::OnAvailableSceneColoursChanged);
    colours->NewSceneColourAdded.Add(this, &WorldSceneViewModel::OnNewSceneColourAdded);
    colours->SceneColourEdited.Add(this, &WorldSceneViewModel::OnSceneColourEdited);
    colours->SceneColourDeleted.Add(this, &WorldSceneViewModel::OnSceneColourDeleted);
  }
  if (SceneSelectionPanel* panel = SceneSelectionPanel::Instance)
    panel->DisplayCollaborationColoursAndSkyboxes(Colours(), Skyboxes(), this);
  // No surroundings are chosen in mixed reality. OnMixedRealityModeChanged makes up for it when
  // the mode ends.
  if (MixedRealityManager::Instance && MixedRealityManager::Instance->IsUsingMixedReality()) return;
  LoadFirstScene();
}

void WorldSceneViewModel::OnDestroy() {
  loaded_.SetActive(false);
  Owner().World().Unload(loaded_.Scene());
  if (sceneColoursManager_) sceneColoursManager_->SaveCustomSceneColoursToCache();
}

// What there is to choose from ------------------------------------------------------------------

const std::vector<WorldScene>& WorldSceneViewModel::WorldScenes() const {
  // Static, so that a reference to an empty list can be returned when there is no manager.
  static const std::vector<WorldScene> kNone;
  return worldSceneManager_ ? worldSceneManager_->WorldScenes() : kNone;
}

const std::vector<SceneColours>& WorldSceneViewModel::Colours() const {
  static const std::vector<SceneColours> kNone;
  return sceneColoursManager_ ? sceneColoursManager_->Colours() : kNone;
}

const std::vector<SceneSkybox>& WorldSceneViewModel::Skyboxes() const {
  static const std::vector<SceneSkybox> kNone;
  return sceneColoursManager_ ? sceneColoursManager_->Skyboxes() : kNone;
}

int WorldSceneViewModel::CurrentWorldSceneIndex() const {
  // Gives -1 while colours and a skybox are shown, as no world scene is current then.
  return IndexOf(WorldScenes(), currentLoadedWorldScene_);
}
int WorldSceneViewModel::CurrentSceneColoursIndex() const {
  return IndexOf(Colours(), currentSceneColours_);
}
int WorldSceneViewModel::CurrentSceneSkyboxIndex() const {
  return IndexOf(Skyboxes(), currentSceneSkybox_);
}

int WorldSceneViewModel::SceneSurroundsCount() const {
  const bool hasWorldScenes = mode_ == WorldSceneMode::SingleUser || useWorldScenesInCollaboration_;
  // Skyboxes aren't counted. Four presets and three world scenes make 7 for a single user, but 4
  // in a session that doesn't allow world scenes.
  return static_cast<int>(Colours().size() + (hasWorldScenes ? WorldScenes().size() : 0));
}

// Choosing --------------------------------------------------------------------------------------

void WorldSceneViewModel::LoadFirstScene() {
  // Tried in this order: the last loaded world scene, then stored colours and skybox, then the
  // next world scene if there are no colours and skyboxes to use.
  if (WorldScene last = worldSceneManager_ ? worldSceneManager_->GetLastLoadedWorldScene() : nullptr)
    return LoadWorldScene(std::move(last));
  if (!HasSceneColoursAndSkyboxes()) return LoadNextWorldScene();
  const SceneSkybox skybox = StoredOrFirst(Skyboxes(), PPREFKEY_SCENE_SKYBOX);  // choosing colours may overwrite it
  SetCurrentSceneColours(StoredOrFirst(Colours(), PPREFKEY_SCENE_COLOURS));
  SetCurrentSceneSkybox(skybox);
}

void WorldSceneViewModel::LoadWorldScene(WorldScene scene) {
  // A scene may be asked for before the view model was set up; later calls return at once.
  Initialise();
  // Turns away null and scenes that were removed from the list, for example as broken.
  if (IndexOf(WorldScenes(), scene) < 0) return;
  // Choosing the scene that is already shown cancels a pending load instead of loading it again.
  wantedWorldScene_ = scene == currentLoadedWorldScene_ ? nullptr : std::move(scene);
  // A running routine notices the new wish by itself. If B is chosen while A's package is opening,
  // A's package is dropped and B's is opened next.
  if (wantedWorldScene_ && !isLoadingScene_) StartRoutine(LoadWanted());
}

void WorldSceneViewModel::LoadNextWorldScene() {
  const std::vector<WorldScene>& scenes = WorldScenes();
  // Also keeps the remainder below from dividing by zero.
  if (scenes.empty()) return Log::Error("No World Scenes but LoadNextWorldSceneCalled");
  // With three scenes, index 2 leads to (2 + 1) % 3 = 0, and no current scene (-1) leads to 0 as
  // well.
  LoadWorldScene(scenes[(CurrentWorldSceneIndex() + 1) % std::ssize(scenes)]);
}

void WorldSceneViewModel::SetCurrentSceneColours(SceneColours colours, bool keepLastWorldScene) {
  // Cancels a world scene that is still loading, or it would replace these colours when it is
  // ready.
  wantedWorldScene_ = nullptr;
  currentSceneColours_ = colours;
  currentLoadedWorldScene_ = nullptr;
  if (!keepLastWorldScene && worldSceneManager_) worldSceneManager_->ClearLastLoadedWorldScene();
  SceneColourSelectedCallback(colours);
  Preferences::Instance().SetInt(PPREFKEY_SCENE_COLOURS, CurrentSceneColoursIndex());
  UpdateSelectionOutlines();
  // Colours and skybox are shown as a pair. The call back from SetCurrentSceneSkybox doesn't
  // repeat, as currentSceneColours_ is set by then.
  if (!currentSceneSkybox_ && !Skyboxes().empty()) SetCurrentSceneSkybox(Skyboxes().front());
}

void WorldSceneViewModel::SetCurrentSceneSkybox(SceneSkybox skybox) {
  wantedWorldScene_ = nullptr;
  currentSceneSkybox_ = skybox;
  SceneSkyboxSelectedCallback(skybox);
  Preferences::Instance().SetInt(PPREFKEY_SCENE_SKYBOX, CurrentSceneSkyboxIndex());
  UpdateSelectionOutlines();
  // After a world scene both are null, so choosing only a skybox also picks the first colours, and
  // that call is what clears currentLoadedWorldScene_.
  if (!currentSceneColours_ && !Colours().empty()) SetCurrentSceneColours(Colours().front());
}

void WorldSceneViewModel::OnCycleSceneButtonPressed() {
  // Presses during a load are dropped, as the current index doesn't yet reflect the scene being
  // loaded.
  if (!isLoadingScene_) LoadNextSceneryCombination();
}

void WorldSceneViewModel::LoadNextSceneryCombination() {
  // Goes through the world scenes, then through each skybox for each colour preset, and starts
  // again. With 2 scenes, 2 presets and 3 skyboxes that makes 2 + 2 * 3 = 8 steps. After the last
  // scene the skybox index is -1, so the next step is skybox 0, which brings preset 0 with it.
  const int scene = CurrentWorldSceneIndex();
  if (!HasSceneColoursAndSkyboxes() || (scene >= 0 && scene + 1 < std::ssize(WorldScenes())))
    return LoadNextWorldScene();
  if (const int skybox = CurrentSceneSkyboxIndex() + 1; skybox < std::ssize(Skyboxes()))
    return SetCurrentSceneSkybox(Skyboxes()[skybox]);
  // The skyboxes are used up, so they restart at the first one before the colours move on.
  SetCurrentSceneSkybox(Skyboxes().front());
  if (const int colours = CurrentSceneColoursIndex() + 1; colours < std::ssize(Colours()))
    SetCurrentSceneColours(Colours()[colours]);
  else if (!WorldScenes().empty())
    LoadNextWorldScene();
  else
    SetCurrentSceneColours(Colours().front());
}

// Loading and unloading -------------------------------------------------------------------------

Routine WorldSceneViewModel::LoadWanted() {
  const ScopedFlag loading(this, isLoadingScene_);
  // Takes a copy of the wish, to be compared with the member after each wait. Null ends the
  // routine.
  while (const WorldScene scene = wantedWorldScene_) {
    const std::shared_ptr<ScenePackage> package = co_await OpenPackage(scene);
    // The user chose something else while the package was opening. The loop looks at the new wish,
    // or ends if there is none.
    if (scene != wantedWorldScene_) continue;
    if (package) {
      // Enter clears the wish once the scene is in place. If the wish changed on the way, it is
      // still set or null, and the loop acts on that.
      co_await Enter(scene, package);
    } else {
      // Must come before the report, which may set the next scene to try. LoadWorldScene starts no
      // second routine meanwhile, because isLoadingScene_ is still set; this loop picks the scene
      // up.
      wantedWorldScene_ = nullptr;
      ReportWorldSceneBroken(scene);
    }
  }
}

Task<> WorldSceneViewModel::Enter(WorldScene scene, std::shared_ptr<ScenePackage> package) {
  FadeView({0, 0, 0, 1}, kFadeOutSeconds);
  co_await Seconds(kFadeOutSeconds);
  const auto isNoUnloadRunning = [this] { return !unloadingAdditiveScene_; };
  // UnloadCurrentWorldScene returns at once if an unload is already running, so without this wait
  // the new scene could be added while the old one is still there.
  co_await Until(isNoUnloadRunning);
  if (scene == wantedWorldScene_) co_await UnloadCurrentWorldScene();
  // Asked again because unloading takes several frames.
  if (scene == wantedWorldScene_) {
    wantedWorldScene_ = nullptr;
    const ScenePackage::Added added = package->Add();
    loaded_ = LoadedWorldScene(*added.scene, added.roots);
    Present(scene);
  }
  // Runs even if the choice has changed, or the view would stay black.
  FadeView({0, 0, 0, 0}, kFadeInSeconds);
}

Task<std::shared_ptr<ScenePackage>> WorldSceneViewModel::OpenPackage(WorldScene scene) {
  // Captures a copy of the path, so the worker doesn't use the scene's definition.
  const auto read = [file = scene->SceneFilePath()] {
    return std::make_shared<ScenePackage>(file, kWorldSceneComponents);
  };
  // Stays null if the job throws, which leads to the error message below.
  std::shared_ptr<ScenePackage> package;
  try {
    package = co_await StartJob(read);
  } catch (const std::exception& error) {
    Log::Warning("[Scene] {}", error.what());
  }
  if (!package) {
    Log::Error("Failed to load bundle: {}", scene->Name);
  } else if (!package->IsScenePackage()) {
    Log::Error("Ignoring non-scene file: {}", scene->Name);
  } else if (package->SceneCount() == 0) {
    Log::Error("No scenes were found in: {}", scene->Name);
  } else {
    if (package->SceneCount() > 1)
      Log::Warning("Using first scene out of {} scenes in {}.", package->SceneCount(), scene->Name);
    co_return package;
  }
  // Each failure ends here, and LoadWanted treats null as a broken scene.
  co_return nullptr;
}

void WorldSceneViewModel::Present(const WorldScene& scene) {
  if (mode_ == WorldSceneMode::SingleUser) {
    TakeOverNavigation();
  } else if (auto* teleport = loaded_.Find<AbstractTeleport>()) {
    // Exists only during this call, so an AbstractTeleport must not keep the pointer it is given.
    TeleportsSwitchedOff none;
    teleport->SetTeleportController(&none);
  }
  // Comes after TakeOverNavigation, which reads the bounds from the same component.
  if (const auto* bounds = loaded_.Find<AbstractBounds>())
    if (auto* collider = bounds->Owner().Get<Collider>()) collider->SetEnabled(false);
  // Must precede the background choice below, which asks for the active surroundings.
  Owner().World().SetActiveScene(loaded_.Scene());
  if (Camera* camera = Camera::Main(); camera && !isInMixedReality_)
    camera->SetBackground(Surroundings::Active().sky ? CameraBackground::Sky : CameraBackground::Color);
  loaded_.SetTeleportPlaneTiling();
  loaded_.SetWorldSceneLayers(worldSceneLayersToLeaveUnchanged_);

  currentLoadedWorldScene_ = scene;
  // A world scene replaces the pair. With both null, StoreIndices writes -1 for each, which
  // StoredOrFirst later reads as no stored choice.
  currentSceneColours_ = nullptr;
  currentSceneSkybox_ = nullptr;
  worldSceneManager_->SaveLastLoadedWorldScene(scene);
  StoreIndices();
  WorldSceneLoadCompletedCallback();
  UpdateSelectionOutlines();
  // Done last: the scene is fully set up but hidden, and leaving mixed reality only has to show
  // it.
  if (isInMixedReality_) loaded_.SetActive(false);
  if (MinimapManager* minimap = MinimapManager::Instance) minimap->UpdateMapRenderAfterFrames(5);
}

void WorldSceneViewModel::TakeOverNavigation() {
  if (const auto* bounds = loaded_.Find<AbstractBounds>(); bounds && NavigationBehaviour::Instance)
    NavigationBehaviour::Instance->SetNavigationBounds(bounds->GetBounds());
  if (TeleportController* controller = TeleportController::Instance) {
    // Cleared even if the new scene has no teleports, so that none of the previous scene's targets
    // are left.
    controller->Clear();
    if (auto* teleport = loaded_.Find<AbstractTeleport>()) teleport->SetTeleportController(controller);
  }
  XrOrigin::PlaceUser({0, 0, 0});
  // Follows PlaceUser, so the menu is positioned for where the user now stands.
  if (OverlayMenuManager* menu = OverlayMenuManager::Instance) menu->UpdateMenuPosition();
}

void WorldSceneViewModel::ReportWorldSceneBroken(const WorldScene& scene) {
  Log::Error("Broken World Scene found, loading first available World Scene");
  // Takes the scene out of the list before the first one is picked. Each failure shortens the
  // list, so trying one scene after another comes to an end.
  worldSceneManager_->ReportWorldSceneBroken(scene);
  if (!WorldScenes().empty()) return LoadWorldScene(WorldScenes().front());
  Log::Error("No World Scenes remaining");
  isError_ = true;
}

Routine WorldSceneViewModel::UnloadCurrentWorldScene(std::function<void()> onUnloaded) {
  // onUnloaded isn't called here, nor when there is no scene; it runs only after an unload that
  // this call carried out.
  if (unloadingAdditiveScene_) co_return;
  const ScopedFlag unloading(this, unloadingAdditiveScene_);
  currentLoadedWorldScene_ = nullptr;
  // The reference turns null once the scene is gone, which is what the loop below waits for.
  const Ref<Scene> scene = loaded_.Scene();
  if (!scene) co_return;
  loaded_.Unload(Owner());
  while (scene) co_await NextFrame();
  co_await EndOfFrame();
  co_await EndOfFrame();
  if (onUnloaded) onUnloaded();
}

bool WorldSceneViewModel::FindAllLightsInScene(std::vector<Light*>& allLights, Light*& mainDynamicLight) const {
  allLights = loaded_.FindAll<Light>();
  // The main light is simply the first one found, and null if there is none.
  mainDynamicLight = allLights.empty() ? nullptr : allLights.front();
  // Tells whether a scene is loaded, not whether it has lights: true with an empty list is
  // possible.
  return loaded_.Scene() != nullptr;
}

void WorldSceneViewModel::OnMixedRealityModeChanged(bool isOn) {
  isInMixedReality_ = isOn;
  // If the view model was never set up, Initialise chooses the first surroundings itself.
  if (!isOn && !hasInitialised_) return Initialise();
  SetWorldSceneObjectsActiveState(!isOn);
  // The scene began in mixed reality, without surroundings.
  if (!isOn && !currentSceneColours_ && !currentLoadedWorldScene_ && !isLoadingScene_) LoadFirstScene();
}

// Keeping the panel and the stored choice up to date --------------------------------------------

void WorldSceneViewModel::StoreIndices() {
  Preferences::Instance().SetInt(PPREFKEY_SCENE_COLOURS, CurrentSceneColoursIndex());
  Preferences::Instance().SetInt(PPREFKEY_SCENE_SKYBOX, CurrentSceneSkyboxIndex());
}

void WorldSceneViewModel::OnAvailableWorldScenesChanged() {
  // Runs for each loaded thumbnail too, so the tiles and then their outlines are brought up to
  // date each time.
  if (SceneSelectionPanel* panel = SceneSelectionPanel::Instance) panel->DisplayWorldScenes(WorldScenes(), this);
  UpdateSelectionOutlines();
}

void WorldSceneViewModel::OnAvailableSceneColoursChanged() {
  if (SceneSelectionPanel* panel = SceneSelectionPanel::Instance) panel->DisplaySceneColours(Colours(), this);
  UpdateSelectionOutlines();
}

void WorldSceneViewModel::OnNewSceneColourAdded(SceneColours colours) {
  SetCurrentSceneColours(std::move(colours));
}

void WorldSceneViewModel::OnSceneColourEdited(SceneColours colours) {
  // Applies the colours again so that the edit becomes visible. Editing a preset that isn't shown
  // changes nothing here.
  if (colours == currentSceneColours_) SetCurrentSceneColours(std::move(colours));
}

void WorldSceneViewModel::OnSceneColourDeleted(SceneColours colours) {
  if (colours == currentSceneColours_ && !Colours().empty()) {
    const WorldScene chosen = wantedWorldScene_;  // deleting chooses nothing, so that goes on loading
    SetCurrentSceneColours(Colours().front());
    // Put back without a wait in between, so a running LoadWanted doesn't see the moment in which
    // it was null.
    wantedWorldScene_ = chosen;
  } else if (currentSceneColours_) {
    // If preset 3 is current and preset 1 is deleted, the stored index has to become 2.
    StoreIndices();  // the presets behind the deleted one have moved up
  }
}

void WorldSceneViewModel::UpdateSelectionOutlines() {
  if (SceneSelectionPanel* panel = SceneSelectionPanel::Instance) panel->UpdateAllButtons(*this);
}

}  // namespace brindlow
