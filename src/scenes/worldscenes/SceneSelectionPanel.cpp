/*
 * Shows the tiles for world scenes, colour presets and skyboxes, and switches between their pages
 * and the colour edit page. The Display methods take the lists together with the view model the
 * tiles act on, refill the tiles and then let UpdateInterface decide which tabs make sense.
 * SetSceneSelectionMode is the one place that changes pages. Selection itself lives in the view
 * model; UpdateAllButtons only carries it over to the tiles.
 */
#include "scenes/worldscenes/SceneSelectionPanel.h"

#include "engine/data/Fields.h"
#include "engine/scene/Template.h"
#include "engine/ui/Toggle.h"
#include "input/mixedreality/MixedRealityManager.h"
#include "scenes/worldscenes/SceneColourEditPanel.h"
#include "scenes/worldscenes/SceneColourSelectionButton.h"
#include "scenes/worldscenes/SceneSkyboxSelectionButton.h"
#include "scenes/worldscenes/WorldSceneSelectionButton.h"
#include "scenes/worldscenes/WorldSceneViewModel.h"

using namespace engine;

namespace brindlow {

COMPONENT(SceneSelectionPanel, FIELD(pageTabsContainer_).Required(), FIELD(selectionPagesPanel_).Required(),
          FIELD(mixedRealityBlockingPanel_).Required(), FIELD(noViewerPanel_).Required(),
          FIELD(worldScenesTab_).Required(), FIELD(colorAndSkyboxTab_).Required(), FIELD(colourEditPanel_).Required(),
          FIELD(worldSceneSelectionPage_).Required(), FIELD(sceneColorAndSkyboxSelectionPage_).Required(),
          FIELD(worldSceneButtonGridParent_).Required(), FIELD(sceneColourButtonParent_).Required(),
          FIELD(sceneSkyboxButtonParent_).Required(), FIELD(addSceneColourButton_).Required(),
          FIELD(worldSceneButton_).Required(), FIELD(colourButton_).Required(), FIELD(skyboxButton_).Required(),
          METHOD(OnWorldScenesPageToggleValueChanged), METHOD(OnColorAndSkyboxPageToggleValueChanged),
          METHOD(OnAddSceneColourButtonPressed), METHOD(OnCycleSceneButtonPressed))

void SceneSelectionPanel::Initialise() {
  // The Display methods call this too, so it may run from whichever comes first; later calls
  // return here and do not subscribe twice.
  if (std::exchange(hasInitialised_, true)) return;
  Instance = this;
  SetSceneSelectionMode(SceneSelectionMode::WorldScenes);
  if (MixedRealityManager* mixedReality = MixedRealityManager::Instance) {
    mixedReality->MixedRealityModeChanged.Add(this, &SceneSelectionPanel::OnMixedRealityModeChanged);
    // The event reports changes only, so the present mode is applied by hand once.
    OnMixedRealityModeChanged(mixedReality->IsUsingMixedReality());
  }
}

void SceneSelectionPanel::OnOverlayMenuShown() {
  // Checked again at each opening of the menu, not just when lists are displayed.
  noViewerPanel_->SetActive(!currentWorldSceneVM_);
}

void SceneSelectionPanel::OnMixedRealityModeChanged(bool isOn) {
  mixedRealityBlockingPanel_->SetActive(isOn);
}

// Exactly one page is active afterwards. The tabs are set quietly because their handlers call back
// into this method: during ColourEdit the colour tab counts as on, and its handler would switch
// straight back to ColourAndSkybox.
void SceneSelectionPanel::SetSceneSelectionMode(SceneSelectionMode mode) {
  using enum SceneSelectionMode;
  currentSelectionMode_ = mode;
  worldSceneSelectionPage_->SetActive(mode == WorldScenes);
  sceneColorAndSkyboxSelectionPage_->SetActive(mode == ColourAndSkybox);
  colourEditPanel_->Owner().SetActive(mode == ColourEdit);
  selectionPagesPanel_->SetActive(mode != ColourEdit);
  (mode == WorldScenes ? worldScenesTab_ : colorAndSkyboxTab_)->SetOnQuietly(true);
  (mode == WorldScenes ? colorAndSkyboxTab_ : worldScenesTab_)->SetOnQuietly(false);
}

void SceneSelectionPanel::DisplayWorldScenes(const std::vector<WorldScene>& scenes, WorldSceneViewModel* viewModel) {
  Initialise();
  currentWorldSceneVM_ = viewModel;
  // Tile i stands for scene i, so the tiles follow the order of the list. UpdateInterface has to
  // come after this, as it counts the tiles.
  worldSceneButtons_.Show(*worldSceneButton_, *worldSceneButtonGridParent_, scenes.size(),
                          [&](auto& button, size_t i) { button.SetLinkedWorldScene(scenes[i], viewModel); });
  UpdateInterface();
}

void SceneSelectionPanel::DisplaySceneColours(const std::vector<SceneColours>& presets,
                                              WorldSceneViewModel* viewModel) {
  Initialise();
  currentWorldSceneVM_ = viewModel;
  colourButtons_.Show(*colourButton_, *sceneColourButtonParent_, presets.size(),
                      [&](auto& button, size_t i) { button.SetLinkedColours(presets[i], viewModel); });
  // Done after the tiles are filled in, so the add button ends up last among its siblings whatever
  // tiles were added.
  addSceneColourButton_->SetAsLastSibling();
  UpdateInterface();
}

void SceneSelectionPanel::DisplaySceneSkyboxes(const std::vector<SceneSkybox>& skyboxes,
                                               WorldSceneViewModel* viewModel) {
  Initialise();
  currentWorldSceneVM_ = viewModel;
  skyboxButtons_.Show(*skyboxButton_, *sceneSkyboxButtonParent_, skyboxes.size(),
                      [&](auto& button, size_t i) { button.SetLinkedSkybox(skyboxes[i], viewModel); });
  UpdateInterface();
}

void SceneSelectionPanel::DisplayCollaborationColoursAndSkyboxes(const std::vector<SceneColours>& presets,
                                                                 const std::vector<SceneSkybox>& skyboxes,
                                                                 WorldSceneViewModel* viewModel) {
  DisplaySceneColours(presets, viewModel);
  DisplaySceneSkyboxes(skyboxes, viewModel);
}

// Empty lists leave no tiles to paint with, which also hides the page tabs. The view model is
// passed on unchanged, so the panel for a missing viewer does not appear because of this.
void SceneSelectionPanel::ClearAvailableColoursAndSkyboxes() {
  DisplayCollaborationColoursAndSkyboxes({}, {}, currentWorldSceneVM_);
}

// Touches only the selected state and leaves the tiles linked as they are, so it suits a changed
// selection but not a changed list.
void SceneSelectionPanel::UpdateAllButtons(const WorldSceneViewModel& viewModel) {
  for (const auto& button : worldSceneButtons_) button->UpdateSelectedState(viewModel.ActiveWorldScene());
  for (const auto& button : colourButtons_) button->UpdateSelectedState(viewModel.CurrentSceneColours());
  for (const auto& button : skyboxButtons_) button->UpdateSelectedState(viewModel.CurrentSceneSkybox());
}

void SceneSelectionPanel::UpdateInterface() {
  noViewerPanel_->SetActive(!currentWorldSceneVM_);
  // Tabs are worth showing only with something on both pages. Three presets, no skyboxes and two
  // world scenes give 3 > 0 and 2 > 0, so they appear; without the two scenes they are hidden and
  // the colour page is opened, since the world scene page would be empty.
  const bool canPaint = colourButtons_.size() + skyboxButtons_.size() > 0;
  const bool hasWorldScenes = worldSceneButtons_.size() > 0;
  pageTabsContainer_->SetActive(canPaint && hasWorldScenes);
  if (canPaint && !hasWorldScenes) SetSceneSelectionMode(SceneSelectionMode::ColourAndSkybox);
}

void SceneSelectionPanel::EditColourDefinition(SceneColours colours) {
  SetSceneSelectionMode(SceneSelectionMode::ColourEdit);
  // Passes the shared preset itself, so applied changes land in the object the tile is linked to.
  colourEditPanel_->EditPreExistingColoursDefinition(std::move(colours));
}

void SceneSelectionPanel::OnWorldScenesPageToggleValueChanged(bool isOn) {
  // The tab being switched off is ignored; the one switched on picks the page, so a change of tabs
  // leads to a single switch.
  if (isOn) SetSceneSelectionMode(SceneSelectionMode::WorldScenes);
}

void SceneSelectionPanel::OnColorAndSkyboxPageToggleValueChanged(bool isOn) {
  if (isOn) SetSceneSelectionMode(SceneSelectionMode::ColourAndSkybox);
}

void SceneSelectionPanel::OnAddSceneColourButtonPressed() {
  // The tabs have no entry for this page; it is left through the edit panel's own buttons, which
  // report back when they close it.
  SetSceneSelectionMode(SceneSelectionMode::ColourEdit);
  colourEditPanel_->CreateNewColoursDefinition();
}

void SceneSelectionPanel::OnCycleSceneButtonPressed() {
  // The view model chooses the next scene; without one the press has no effect.
  if (currentWorldSceneVM_) currentWorldSceneVM_->OnCycleSceneButtonPressed();
}

}  // namespace brindlow
