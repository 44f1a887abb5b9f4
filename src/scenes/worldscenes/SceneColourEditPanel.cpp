/*
 * Runs one edit of a colour preset at a time. Open copies the preset, or a default definition for
 * a new one, into modifiedColoursDef_; the picker handlers change that copy and repaint the
 * previews. Applying hands the result to SceneColoursManager, and each way out ends in Close,
 * which returns control to the selection panel.
 */
#include "scenes/worldscenes/SceneColourEditPanel.h"

#include "engine/data/Fields.h"
#include "engine/ui/ColorPicker.h"
#include "engine/ui/UiImage.h"
#include "scenes/worldscenes/SceneSelectionPanel.h"

using namespace engine;

namespace brindlow {

COMPONENT(SceneColourEditPanel, FIELD(sceneSelectionPanel_).Required(), FIELD(gridColorPreviewImage_).Required(),
          FIELD(baseColorPreviewImage_).Required(), FIELD(gridColorPicker_).Required(),
          FIELD(baseColorPicker_).Required(), FIELD(deleteButton_).Required(), METHOD(OnGridColorChanged),
          METHOD(OnBaseColorChanged), METHOD(OnApplyChangesButtonPressed), METHOD(OnDiscardChangesButtonPressed),
          METHOD(OnDeleteColourDefinitionButtonPressed))

void SceneColourEditPanel::EditPreExistingColoursDefinition(SceneColours colours) {
  Open(EditingMode::EditPreExisting, std::move(colours));
}

void SceneColourEditPanel::CreateNewColoursDefinition() {
  Open(EditingMode::CreatingNew, nullptr);
}

void SceneColourEditPanel::Open(EditingMode mode, SceneColours edited) {
  currentEditMode_ = mode;
  currentColoursDef_ = std::move(edited);
  // Reads currentColoursDef_ because edited has just been moved from. With no preset to edit, the
  // copy starts from the definition's defaults.
  modifiedColoursDef_ = currentColoursDef_ ? *currentColoursDef_ : SceneColoursDefinition();
  // Set for new presets above all: the manager saves and deletes only those flagged as custom.
  modifiedColoursDef_.IsCustom = true;
  deleteButton_->SetActive(mode == EditingMode::EditPreExisting);
  SetColourPickersFromColourDef();
  UpdatePreviewImageElements();
}

void SceneColourEditPanel::Close() {
  // The edit is ended before the selection panel is told, so whatever it does in response finds no
  // preset held here.
  currentEditMode_ = EditingMode::None;
  currentColoursDef_ = nullptr;
  sceneSelectionPanel_->OnColourEditPanelEditsComplete();
}

void SceneColourEditPanel::SetColourPickersFromColourDef() {
  gridColorPicker_->SetColorQuietly(modifiedColoursDef_.GridColor);
  baseColorPicker_->SetColorQuietly(modifiedColoursDef_.BaseColor);
}

void SceneColourEditPanel::UpdatePreviewImageElements() {
  gridColorPreviewImage_->SetColor(modifiedColoursDef_.GridColor);
  baseColorPreviewImage_->SetColor(modifiedColoursDef_.BaseColor);
}

void SceneColourEditPanel::OnGridColorChanged(Color colour) {
  modifiedColoursDef_.GridColor = colour;
  UpdatePreviewImageElements();
}

void SceneColourEditPanel::OnBaseColorChanged(Color colour) {
  modifiedColoursDef_.BaseColor = colour;
  UpdatePreviewImageElements();
}

void SceneColourEditPanel::OnApplyChangesButtonPressed() {
  SceneColoursManager& manager = *SceneColoursManager::Instance;
  if (currentEditMode_ == EditingMode::EditPreExisting) {
    // Written into the existing object instead of replacing it, since tiles and the current
    // selection recognise a preset by its pointer. The notifications follow once both colours are
    // in place.
    currentColoursDef_->BaseColor = modifiedColoursDef_.BaseColor;
    currentColoursDef_->GridColor = modifiedColoursDef_.GridColor;
    manager.NotifySceneColourEdited(currentColoursDef_);
    manager.NotifyAvailableSceneColoursChanged();
  } else if (currentEditMode_ == EditingMode::CreatingNew) {
    // The new preset is a separate copy, so later edits on this page cannot reach it.
    manager.AddNewColoursDefinition(std::make_shared<SceneColoursDefinition>(modifiedColoursDef_));
  }
  Close();
}

// When creating, there is nothing in the manager's list yet, so closing is enough.
void SceneColourEditPanel::OnDeleteColourDefinitionButtonPressed() {
  if (currentEditMode_ == EditingMode::EditPreExisting)
    SceneColoursManager::Instance->DeleteColoursDefinition(currentColoursDef_);
  Close();
}

}  // namespace brindlow
