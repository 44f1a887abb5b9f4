/*
 * Links one tile to a colour preset: it paints the samples from the preset and passes presses on,
 * to the view model for selecting and to the selection panel for editing. The colours are read
 * only in SetLinkedColours, so an edited preset shows on the tile after it is linked again.
 */
#include "scenes/worldscenes/SceneColourSelectionButton.h"

#include "engine/data/Fields.h"
#include "engine/ui/UiImage.h"
#include "scenes/worldscenes/SceneSelectionPanel.h"
#include "scenes/worldscenes/WorldSceneViewModel.h"

namespace brindlow {

COMPONENT(SceneColourSelectionButton, FIELD(selectedOutline_).Required(), FIELD(editColoursButton_).Required(),
          FIELD(baseExampleImage_).Required(), FIELD(gridExampleImage_).Required(), FIELD(baseColourSwatch_).Required(),
          FIELD(gridColourSwatch_).Required(), METHOD(OnButtonPressed), METHOD(OnEditColoursButtonPressed))

void SceneColourSelectionButton::SetLinkedColours(SceneColours colours, WorldSceneViewModel* viewModel) {
  linkedColours_ = colours;
  worldSceneVM_ = viewModel;
  baseExampleImage_->SetColor(colours->BaseColor);
  baseColourSwatch_->SetColor(colours->BaseColor);
  gridExampleImage_->SetColor(colours->GridColor);
  gridColourSwatch_->SetColor(colours->GridColor);
  // Built-in presets offer no edit button.
  editColoursButton_->SetActive(colours->IsCustom);
}

void SceneColourSelectionButton::UpdateSelectedState(const SceneColours& selected) {
  // Compares pointers, not colours, so of two presets that look alike only the chosen one is
  // outlined. With nothing selected the outline is off.
  selectedOutline_->SetActive(selected && selected == linkedColours_);
}

void SceneColourSelectionButton::OnButtonPressed() {
  if (worldSceneVM_) worldSceneVM_->SetCurrentSceneColours(linkedColours_);
}

void SceneColourSelectionButton::OnEditColoursButtonPressed() {
  SceneSelectionPanel::Instance->EditColourDefinition(linkedColours_);
}

}  // namespace brindlow
