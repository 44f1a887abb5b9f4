#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/data/Record.h"
#include "scenes/worldscenes/LoadedWorldScene.h"
#include "scenes/worldscenes/SceneColoursManager.h"
#include "scenes/worldscenes/WorldSceneManager.h"

namespace engine {
class ScenePackage;
}

namespace brindlow {

// In a session a world scene is only scenery: the grid room's bounds and teleport area still apply.
enum class WorldSceneMode { SingleUser, Collaboration };
ENUM_NAMES(WorldSceneMode, SingleUser, Collaboration)

// Decides what surrounds the model: a world scene, or the grid room in a colour preset under a skybox. The choice
// is kept for the next start.
class WorldSceneViewModel : public engine::Component {
  RECORD(WorldSceneViewModel);

 public:
  static constexpr int kOrder = -50;  // starts before the viewer, which waits while IsLoadingScene
  static constexpr std::string_view PPREFKEY_SCENE_COLOURS = "SceneColour";
  static constexpr std::string_view PPREFKEY_SCENE_SKYBOX = "SceneSkybox";

  // The grid room's.
  engine::Callback<> WorldSceneLoadCompletedCallback;
  engine::Callback<SceneColours> SceneColourSelectedCallback;
  engine::Callback<SceneSkybox> SceneSkyboxSelectedCallback;

  void Initialise();  // once; loads the first surroundings unless mixed reality is in use

  WorldSceneMode Mode() const { return mode_; }
  bool IsLoadingScene() const { return isLoadingScene_; }
  bool IsError() const { return isError_; }  // every world scene turned out to be broken
  const WorldScene& ActiveWorldScene() const { return currentLoadedWorldScene_; }
  const WorldScene& CurrentLoadedWorldSceneDefinition() const { return currentLoadedWorldScene_; }
  const SceneColours& CurrentSceneColours() const { return currentSceneColours_; }
  const SceneSkybox& CurrentSceneSkybox() const { return currentSceneSkybox_; }
  // -1 when there is none, or it is not listed.
  int CurrentWorldSceneIndex() const;
  int CurrentSceneColoursIndex() const;
  int CurrentSceneSkyboxIndex() const;
  int SceneSurroundsCount() const;
  bool HasSceneColoursAndSkyboxes() const { return !Colours().empty() && !Skyboxes().empty(); }

  void LoadFirstScene();  // the stored choice
  // Ignored for a scene that is current or not listed. The last choice counts, of world scenes, colours and skies: it
  // ends a load that still runs. A broken scene leaves the list and the first remaining one is loaded.
  void LoadWorldScene(WorldScene scene);
  void SetCurrentWorldScene(WorldScene scene) { LoadWorldScene(std::move(scene)); }
  void LoadNextWorldScene();
  void SetCurrentSceneColours(SceneColours colours, bool keepLastWorldScene = false);
  void SetCurrentSceneSkybox(SceneSkybox skybox);
  // Through the world scenes, then through every skybox of every preset.
  void LoadNextSceneryCombination();
  void OnCycleSceneButtonPressed();

  // Ends at once while another unload runs. `onUnloaded` runs only if there was a scene to unload.
  engine::Routine UnloadCurrentWorldScene(std::function<void()> onUnloaded = {});
  void SetWorldSceneObjectsActiveState(bool isActive) { loaded_.SetActive(isActive); }
  // False without a loaded world scene.
  bool FindAllLightsInScene(std::vector<engine::Light*>& allLights, engine::Light*& mainDynamicLight) const;
  void OnMixedRealityModeChanged(bool isOn);

 protected:
  void OnStart() override { Initialise(); }
  void OnDestroy() override;

 private:
  const std::vector<WorldScene>& WorldScenes() const;
  const std::vector<SceneColours>& Colours() const;
  const std::vector<SceneSkybox>& Skyboxes() const;

  engine::Routine LoadWanted();
  engine::Task<> Enter(WorldScene scene, std::shared_ptr<engine::ScenePackage> package);
  engine::Task<std::shared_ptr<engine::ScenePackage>> OpenPackage(WorldScene scene);  // none when it is broken
  void TakeOverNavigation();
  void Present(const WorldScene& scene);
  void ReportWorldSceneBroken(const WorldScene& scene);
  void StoreIndices();

  void OnAvailableWorldScenesChanged();
  void OnAvailableSceneColoursChanged();
  void OnNewSceneColourAdded(SceneColours colours);
  void OnSceneColourEdited(SceneColours colours);
  void OnSceneColourDeleted(SceneColours colours);
  void UpdateSelectionOutlines();

  WorldSceneMode mode_ = WorldSceneMode::SingleUser;
  engine::LayerMask worldSceneLayersToLeaveUnchanged_{0};
  WorldScene currentLoadedWorldScene_;
  WorldScene wantedWorldScene_;  // while it loads
  SceneColours currentSceneColours_;
  SceneSkybox currentSceneSkybox_;
  engine::Ref<WorldSceneManager> worldSceneManager_;
  engine::Ref<SceneColoursManager> sceneColoursManager_;
  LoadedWorldScene loaded_;
  bool hasInitialised_ = false;
  bool useWorldScenesInCollaboration_ = false;
  bool unloadingAdditiveScene_ = false;
  bool isLoadingScene_ = false;
  bool isError_ = false;
  bool isInMixedReality_ = false;
};

}  // namespace brindlow
