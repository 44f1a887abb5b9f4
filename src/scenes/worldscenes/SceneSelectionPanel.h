/*
 * Declares the menu page that shows tiles for world scenes, colour presets and skyboxes, and that
 * switches between its pages by mode. Data comes in from the view model: it hands over each list
 * together with a pointer to itself, and after a choice it calls UpdateAllButtons so that the
 * outlines follow. Choices go the other way, from a pressed tile straight to the view model. The
 * page therefore shows state that the view model owns, and has only the current mode and the rows
 * of tiles as its own.
 */
#pragma once

#include <memory>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "scenes/worldscenes/SceneColoursManager.h"
#include "scenes/worldscenes/WorldSceneManager.h"
#include "ui/lists/RowList.h"
#include "ui/menu/IOverlayPage.h"

namespace engine {
class Toggle;
}  // namespace engine

namespace brindlow {

class SceneColourEditPanel;
class SceneColourSelectionButton;
class SceneSkyboxSelectionButton;
class WorldSceneSelectionButton;
class WorldSceneViewModel;

enum class SceneSelectionMode { WorldScenes, ColourAndSkybox, ColourEdit };

// The overlay menu's page on which the user chooses the surroundings.
class SceneSelectionPanel : public engine::Component, public IOverlayPage {
  RECORD(SceneSelectionPanel);

 public:
  // The view model reaches the panel through this and tests it for null before each use, so
  // scenery can be chosen and loaded while there is no panel.
  static inline engine::Ref<SceneSelectionPanel> Instance;

  void Initialise() override;  // once
  void OnOverlayMenuShown() override;
  SceneSelectionMode Mode() const { return currentSelectionMode_; }
  void SetSceneSelectionMode(SceneSelectionMode mode);

  // Called again whenever the list of world scenes changes, which includes once for each thumbnail
  // that finishes loading, so it has to cope with tiles that already exist.
  void DisplayWorldScenes(const std::vector<WorldScene>& scenes, WorldSceneViewModel* viewModel);
  void DisplaySceneColours(const std::vector<SceneColours>& presets, WorldSceneViewModel* viewModel);
  void DisplaySceneSkyboxes(const std::vector<SceneSkybox>& skyboxes, WorldSceneViewModel* viewModel);
  void DisplayCollaborationColoursAndSkyboxes(const std::vector<SceneColours>& presets,
                                              const std::vector<SceneSkybox>& skyboxes, WorldSceneViewModel* viewModel);
  void ClearAvailableColoursAndSkyboxes();
  // While a world scene is shown, the view model's current colours and skybox are null, and a
  // skybox tile given null switches its outline off.
  void UpdateAllButtons(const WorldSceneViewModel& viewModel);  // outlines what is chosen

  void EditColourDefinition(SceneColours colours);
  // Leaves the editor for the page from which colours are chosen, not for the world scenes.
  void OnColourEditPanelEditsComplete() { SetSceneSelectionMode(SceneSelectionMode::ColourAndSkybox); }

  void OnWorldScenesPageToggleValueChanged(bool isOn);
  void OnColorAndSkyboxPageToggleValueChanged(bool isOn);
  void OnAddSceneColourButtonPressed();
  void OnCycleSceneButtonPressed();  // for the view model, which lives in another scene

 private:
  void UpdateInterface();
  void OnMixedRealityModeChanged(bool isOn);

  engine::Ref<engine::SceneObject> pageTabsContainer_, selectionPagesPanel_, mixedRealityBlockingPanel_;
  engine::Ref<engine::SceneObject> noViewerPanel_;  // covers the pages on the start screens
  engine::Ref<engine::Toggle> worldScenesTab_, colorAndSkyboxTab_;
  engine::Ref<SceneColourEditPanel> colourEditPanel_;
  engine::Ref<engine::SceneObject> worldSceneSelectionPage_, sceneColorAndSkyboxSelectionPage_;
  engine::Ref<engine::SceneObject> worldSceneButtonGridParent_, sceneColourButtonParent_, sceneSkyboxButtonParent_;
  engine::Ref<engine::SceneObject> addSceneColourButton_;
  std::shared_ptr<engine::Template> worldSceneButton_, colourButton_, skyboxButton_;

  RowList<WorldSceneSelectionButton> worldSceneButtons_;
  RowList<SceneColourSelectionButton> colourButtons_;
  RowList<SceneSkyboxSelectionButton> skyboxButtons_;
  bool hasInitialised_ = false;
  engine::Ref<WorldSceneViewModel> currentWorldSceneVM_;
  SceneSelectionMode currentSelectionMode_ = SceneSelectionMode::WorldScenes;
};

}  // namespace brindlow
