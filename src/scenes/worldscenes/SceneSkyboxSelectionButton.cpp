/*
 * Fills a skybox's tile with its thumbnail and name, and passes a press on to the view model as
 * the new choice. The outline isn't set by the press.
 */
#include "scenes/worldscenes/SceneSkyboxSelectionButton.h"

#include "engine/data/Fields.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "scenes/worldscenes/WorldSceneViewModel.h"

namespace brindlow {

COMPONENT(SceneSkyboxSelectionButton, FIELD(selectedOutline_).Required(), FIELD(skyboxThumbnail_).Required(),
          FIELD(nameText_).Required(), METHOD(OnButtonPressed))

void SceneSkyboxSelectionButton::SetLinkedSkybox(SceneSkybox skybox, WorldSceneViewModel* viewModel) {
  linkedSkybox_ = skybox;
  worldSceneVM_ = viewModel;
  skyboxThumbnail_->SetSprite(skybox->Thumbnail);
  nameText_->SetText(skybox->Name);
}

void SceneSkyboxSelectionButton::UpdateSelectedState(const SceneSkybox& selected) {
  // Compares the pointers, not the names. Null means that no skybox is chosen and clears the
  // outline.
  selectedOutline_->SetActive(selected && selected == linkedSkybox_);
}

void SceneSkyboxSelectionButton::OnButtonPressed() {
  if (worldSceneVM_) worldSceneVM_->SetCurrentSceneSkybox(linkedSkybox_);
}

}  // namespace brindlow
