/*
 * Declares the tile that stands for one skybox. SetLinkedSkybox has to come first, since the press
 * and the outline both work with the skybox it stores.
 */
#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "scenes/worldscenes/SceneColoursManager.h"

namespace engine {
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

class WorldSceneViewModel;

// A skybox's tile on the scene selection panel.
class SceneSkyboxSelectionButton : public engine::Component {
  RECORD(SceneSkyboxSelectionButton);

 public:
  void SetLinkedSkybox(SceneSkybox skybox, WorldSceneViewModel* viewModel);
  void UpdateSelectedState(const SceneSkybox& selected);
  void OnButtonPressed();

 private:
  engine::Ref<engine::SceneObject> selectedOutline_;
  engine::Ref<engine::UiImage> skyboxThumbnail_;
  engine::Ref<engine::UiText> nameText_;
  SceneSkybox linkedSkybox_;
  // Null until SetLinkedSkybox has run; a press does nothing without it.
  engine::Ref<WorldSceneViewModel> worldSceneVM_;
};

}  // namespace brindlow
